import { getLocale } from "../../../core/texts/KVLocale";
import { KVActionInvoker } from "../../actions/KVActionInvoker";
import { onScreenModeTap } from "../../actions/shareCommands";
import { useRoomController } from "../../core/RoomProvider";
import { ScreenPicker } from "../ScreenPicker";
import { KVBottomBarItemWidget } from "./KVBottomBarItemWidget";

/** The button for sharing the user's screen. */
export function ShareItem() {
  const room = useRoomController();
  const share = () => KVActionInvoker.invokeCmd(onScreenModeTap, room);
  return (
    <ScreenPicker onPressed={share}>
      <KVBottomBarItemWidget
        icon="livingRoom/actionButtons/bottom_share_icon"
        text={getLocale("Screen_share")}
        onSelect={share}
      />
    </ScreenPicker>
  );
}
