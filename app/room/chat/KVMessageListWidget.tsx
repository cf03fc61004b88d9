import { observer } from "mobx-react-lite";
import { getLocale } from "../../core/texts/KVLocale";
import { Screen } from "../../platform/frame/Screen";
import { KVMeetingRoomUtil } from "../core/KVMeetingRoomUtil";
import { useRoomController } from "../core/RoomProvider";
import styles from "./KVMessageListWidget.module.css";
import { KVTextItemWidget } from "./KVTextItemWidget";

/** New chat lines over the video. They ignore touches. */
export const KVMessageListWidget = observer(function KVMessageListWidget() {
  const { imMessageBaseModel, livingMode } = useRoomController();
  // The whiteboard's tools are on the right.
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
