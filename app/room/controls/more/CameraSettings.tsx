import { observer } from "mobx-react-lite";
import { CustomSwitch } from "../../../components/choices/CustomSwitch";
import { KVPage } from "../../../components/pages/KVPage";
import { ItemDetail } from "../../../components/rows/ItemDetail";
import { getLocale } from "../../../core/texts/KVLocale";
import type { KVAbsActionCmd } from "../../actions/KVActionInvoker";
import { switchBeauty, switchMirror } from "../../core/ownDevices";
import { useRoomController } from "../../core/RoomProvider";

/** Opens the settings for the user's own video. */
export const openCameraSettings: KVAbsActionCmd = ({ context }) => {
  context.push({ draw: () => <CameraSettings /> });
};

const CameraSettings = observer(function CameraSettings() {
  const { dataModel } = useRoomController();
  const { isBeautyOff, isMirrorOff } = dataModel.userHardwareState;
  const beauty = getLocale("Beauty");
  const mirror = getLocale("Meeting_Camera_mirror");
  return (
    <KVPage title={getLocale("Meeting_Camera_setting")}>
      <ItemDetail title={beauty}>
        <CustomSwitch label={beauty} value={!isBeautyOff} onChanged={(on) => switchBeauty(dataModel, !on)} />
      </ItemDetail>
      <ItemDetail title={mirror}>
        <CustomSwitch label={mirror} value={!isMirrorOff} onChanged={(on) => switchMirror(dataModel, !on)} />
      </ItemDetail>
    </KVPage>
  );
});
