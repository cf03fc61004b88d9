import { observer } from "mobx-react-lite";
import { getLocale } from "../../core/texts/KVLocale";
import type { KVIMContentBean } from "../core/chat/KVIMContentBean";
import { useRoomController } from "../core/RoomProvider";
import styles from "./KVTextItemWidget.module.css";

/** A new chat line with its sender, as shown over the video. */
export const KVTextItemWidget = observer(function KVTextItemWidget({ line }: { line: KVIMContentBean }) {
  const { members } = useRoomController().dataModel;
  const isForMe = line.receiverUid === members.self.userId;
  return (
    <div className={styles.line}>
      <p>
        <span className={isForMe ? styles.forMe : undefined}>
          <bdi>{members.profileOf(line.senderUid).userName}</bdi>
          {isForMe && ` ${getLocale("IM_Chat_To_You")}`}
          {" : "}
        </span>
        <bdi>{line.content}</bdi>
      </p>
    </div>
  );
});
