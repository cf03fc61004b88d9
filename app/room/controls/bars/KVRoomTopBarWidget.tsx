import { observer } from "mobx-react-lite";
import type { MouseEvent } from "react";
import { named } from "../../../components/buttons/named";
import { Picture } from "../../../components/pictures/Picture";
import type { PictureName } from "../../../components/pictures/pictures";
import { OrientationUtil } from "../../../core/phone/OrientationUtil";
import { getLocale } from "../../../core/texts/KVLocale";
import { frame } from "../../../platform/frame/frame";
import { isTouchDevice } from "../../../platform/frame/fullScreen";
import { isLandscapeWanted } from "../../../platform/frame/orientation";
import { Screen } from "../../../platform/frame/Screen";
import { KVActionInvoker } from "../../actions/KVActionInvoker";
import { KVActionCmdSwitchCamera } from "../../actions/ownDeviceCommands";
import { KVMeetingRoomUtil } from "../../core/KVMeetingRoomUtil";
import { useRoomController } from "../../core/RoomProvider";
import { showSharePopover } from "../invite/KVShareWidget";
import styles from "./KVRoomTopBarWidget.module.css";

/** The meeting's title and the leave button. Only phones also get buttons to switch the camera and to rotate. */
export const KVRoomTopBarWidget = observer(function KVRoomTopBarWidget() {
  const room = useRoomController();
  const isVertical = KVMeetingRoomUtil.isVertical();
  const { isCameraOff } = room.dataModel.userHardwareState;
  const cameraSwitch = isTouchDevice() && (
    <BarButton
      icon={`livingRoom/actionButtons/meeting_room_switch_camera${isCameraOff ? "_disable" : ""}`}
      label={getLocale("Camera_switch")}
      disabled={isCameraOff}
      onTap={() => KVActionInvoker.invokeCmd(KVActionCmdSwitchCamera, room)}
    />
  );
  return (
    <header
      className={isVertical ? `${styles.bar} ${styles.vertical}` : styles.bar}
      style={{ height: KVMeetingRoomUtil.topBarHeight() + Screen.topMargin }}
    >
      {isVertical && cameraSwitch}
      <KVRoomInfoWidget />
      {!isVertical && cameraSwitch}
      {isVertical && !frame.isLarge && (
        <BarButton
          icon="livingRoom/topBarButtons/meeting_topbar_vertical"
          label={getLocale("Control_landscape")}
          onTap={OrientationUtil.setLandscapeOrientation}
        />
      )}
      {/* Not if the phone itself is turned: the user turns it back. The whiteboard needs landscape. */}
      {!isVertical && !frame.isLarge && isLandscapeWanted() && room.livingMode.kind !== "whiteboard" && (
        <BarButton
          icon="livingRoom/topBarButtons/meeting_topbar_horizontal"
          label={getLocale("Control_upright")}
          onTap={OrientationUtil.setPortraitOrientation}
        />
      )}
      <BarButton icon="livingRoom/close" label={getLocale("Meeting_exit")} onTap={() => room.exit.onCloseAlertShow()} />
    </header>
  );
});

/** The meeting's title, and its number for joining. The number can be selected; a tap on it opens the invitation. */
const KVRoomInfoWidget = observer(function KVRoomInfoWidget() {
  const room = useRoomController();
  const { roomIsLock, meetingTitle, meetingId } = room.dataModel;
  const invite = ({ currentTarget }: MouseEvent) => {
    const marked = getSelection();
    const isNumberMarked = marked?.isCollapsed === false && marked.containsNode(currentTarget, true);
    if (!isNumberMarked) KVActionInvoker.invokeCmd(showSharePopover, room);
  };
  return (
    <div className={styles.info}>
      <p>
        {roomIsLock && <Picture name="livingRoom/lockMeeting" size={24} alt={getLocale("Meeting_locked")} />}
        <span aria-hidden>{meetingTitle}</span>
      </p>
      <button type="button" title={getLocale("Meeting_invite_member")} onClick={invite}>
        ID: {meetingId}
      </button>
    </div>
  );
});

interface BarButtonProps {
  icon: PictureName;
  label: string;
  disabled?: boolean;
  onTap: () => void;
}

function BarButton({ icon, label, disabled = false, onTap }: BarButtonProps) {
  return (
    <button type="button" className={styles.button} {...named(label)} disabled={disabled} onClick={onTap}>
      <Picture name={icon} size={24} />
    </button>
  );
}
