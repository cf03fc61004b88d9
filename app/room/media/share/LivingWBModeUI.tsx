import { WhiteBoardWidget } from "../../../whiteboard/page/WhiteBoardWidget";
import { KVActionInvoker } from "../../actions/KVActionInvoker";
import { closeWhiteBoard } from "../../actions/shareCommands";
import { useRoomController } from "../../core/RoomProvider";

/** The shared whiteboard over the whole room. */
export function LivingWBModeUI() {
  const room = useRoomController();
  return (
    <WhiteBoardWidget
      board={room.whiteboard}
      onFinished={() => KVActionInvoker.invokeCmd(closeWhiteBoard, room)}
      onCloseMeeting={() => room.exit.onCloseAlertShow()}
    />
  );
}
