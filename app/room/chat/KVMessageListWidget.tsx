import { observer } from "mobx-react-lite";
import { getLocale } from "../../core/texts/KVLocale";
import { Screen } from "../../platform/frame/Screen";
import type { KVIMContentBean } from "../core/chat/KVIMContentBean";
import { KVMeetingRoomUtil } from "../core/KVMeetingRoomUtil";
import { useRoomController } from "../core/RoomProvider";
import styles from "./KVMessageListWidget.module.css";

/** New chat lines over the picture. Touches go through them. */
export const KVMessageListWidget = observer(function KVMessageListWidget() {
  const { imMessageBaseModel, livingMode } = useRoomController();
  // The whiteboard's tools stand at the right.
  const side = livingMode.kind === "whiteboard" ? styles.left : styles.right;
  return (
    <div
      role="log"
      aria-label={getLocale("Meeting_chat")}
      className={`${styles.list} ${side}`}
      style={{ bottom: KVMeetingRoomUtil.bottomBarHeight + Screen.bottomMargin }}
    >
      {imMessageBaseModel.popups.displayList.map(({ imContentBean }) => (
        <KVTextItemWidget key={imContentBean.index} line={imContentBean} />
      ))}
    </div>
  );
});

const KVTextItemWidget = observer(function KVTextItemWidget({ line }: { line: KVIMContentBean }) {
  const { members } = useRoomController().dataModel;
  const isForMe = line.receiverUid === members.self.userId;
  return (
    <div className={styles.line}>
      <p>
        <span className={isForMe ? styles.forMe : undefined}>
          <bdi>{members.profileOf(line.senderUid).userName}</bdi>
          {isForMe && getLocale("IM_Chat_To_You")}
          {" : "}
        </span>
        <bdi>{line.content}</bdi>
      </p>
    </div>
  );
});
