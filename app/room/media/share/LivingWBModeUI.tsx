import { observer } from "mobx-react-lite";
import { getLocale } from "../../../core/texts/KVLocale";
import { WhiteBoardWidget } from "../../../whiteboard/page/WhiteBoardWidget";
import { KVActionInvoker } from "../../actions/KVActionInvoker";
import { closeWhiteBoard } from "../../actions/shareCommands";
import { useRoomController } from "../../core/RoomProvider";

/** The shared whiteboard over the whole room. */
export const LivingWBModeUI = observer(function LivingWBModeUI() {
  const room = useRoomController();
  const news = [
    room.dataModel.requests.isHostAsked && getLocale("Meeting_applying"),
    room.imMessageBaseModel.hasUnReadContent && getLocale("Control_unread"),
  ];
  return (
    <WhiteBoardWidget
      board={room.whiteboard}
      isUnderBars={room.dataModel.isHoverShowing}
      onBars={() => room.toggleHover()}
      news={news.filter(Boolean).join(" ")}
      onFinished={() => KVActionInvoker.invokeCmd(closeWhiteBoard, room)}
      onCloseMeeting={() => room.exit.onCloseAlertShow()}
    />
  );
});
