import { observer } from "mobx-react-lite";
import { Avatar } from "../../components/pictures/Avatar";
import { getLocale } from "../../core/texts/KVLocale";
import { everybody, type KVIMContentBean } from "../core/chat/KVIMContentBean";
import { useRoomController } from "../core/RoomProvider";
import styles from "./KVIMMessageItemWidget.module.css";

/** One line of the chat. The user's own lines are on the right. */
export const KVIMMessageItemWidget = observer(function KVIMMessageItemWidget({ line }: { line: KVIMContentBean }) {
  const { members } = useRoomController().dataModel;
  const { senderUid, receiverUid, content, tipTime } = line;
  const isOwn = senderUid === members.self.userId;
  const isPrivate = receiverUid !== everybody;
  const sender = members.profileOf(senderUid);
  return (
    <>
      {tipTime && <p className={styles.time}>{tipTime}</p>}
      <div className={isOwn ? `${styles.line} ${styles.own}` : styles.line}>
        <Avatar url={sender.userPortrait} size={42} standIn="base/icon_avatar" />
        <div className={styles.said}>
          <p className={styles.head}>
            {isPrivate && isOwn && <span>{getLocale("IM_Send_Private_Message")}</span>}
            <strong>
              <bdi>{isPrivate && isOwn ? members.profileOf(receiverUid).userName : sender.userName}</bdi>
              {isPrivate && isOwn && ` ${getLocale("IM_Say")}`}
            </strong>
            {isPrivate && !isOwn && <span>{getLocale("IM_Chat_To_You")}</span>}
          </p>
          <bdi className={styles.bubble}>{content}</bdi>
        </div>
      </div>
    </>
  );
});
