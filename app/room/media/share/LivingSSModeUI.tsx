import { observer } from "mobx-react-lite";
import { KVBackgroundButton } from "../../../components/buttons/KVBackgroundButton";
import { getLocale } from "../../../core/texts/KVLocale";
import { KVActionInvoker } from "../../actions/KVActionInvoker";
import { stopScreenShare } from "../../actions/shareCommands";
import { LivingModeShareScreen } from "../../core/modes/LivingModeShareScreen";
import { useRoomController } from "../../core/RoomProvider";
import { KViOSScreenShareGuideWidget } from "./KViOSScreenShareGuideWidget";
import styles from "./LivingSSModeUI.module.css";

/** The view for a user who is sharing his own screen. */
export const LivingSSModeUI = observer(function LivingSSModeUI() {
  const room = useRoomController();
  const { livingMode } = room;
  if (!(livingMode instanceof LivingModeShareScreen)) return null;
  const { viewModel } = livingMode;
  if (viewModel.needsGuide) {
    return <KViOSScreenShareGuideWidget onJumpGuiding={() => viewModel.change({ isScreenPushReady: true })} />;
  }
  return (
    <div className={styles.sharing}>
      <p>{getLocale("Meeting_is_sharing")}</p>
      <KVBackgroundButton
        className={styles.stop}
        onTap={() => KVActionInvoker.invokeCmd(stopScreenShare, room)}
        height={34}
        borderRadius={6}
        normalBgColor="#d93a3a"
        opacity={0.5}
      >
        {getLocale("Meeting_stop_sharing")}
      </KVBackgroundButton>
    </div>
  );
});
