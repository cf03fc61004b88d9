import { SonariBeautyLookUpTable, VideoCaptureOrientation, VideoMirrorMode } from "../../bridges/sonari/choices";
import { PortixSonari } from "../../bridges/sonari/PortixSonari";
import { KVAIUtils } from "../../core/KVAIUtils";
import { KVToast } from "../../core/KVToast";
import { unawaited } from "../../core/log/KVLogger";
import { LocalDataManager } from "../../core/preferences/LocalDataManager";
import { getLocale } from "../../core/texts/KVLocale";
import { devices } from "../../platform/device/devices";
import { withdrawMicrophoneToast } from "./configSelfState";
import type { Device } from "./state/Device";
import type { RoomMembers } from "./state/RoomMembers";
import type { UserHardwareState } from "./state/UserHardwareState";

/** The part of the room's state that the user's devices need. */
interface Room {
  readonly members: RoomMembers;
  readonly userHardwareState: UserHardwareState;
  /** The engine opens devices only in a meeting. It gets their state as soon as it has joined. */
  readonly hasJoinedMedia: boolean;
  readonly isCameraSeen: boolean;
}

const tag = "ownDevices";

/** The only way to switch the user's microphone: for buttons, alerts, and when he loses the right. */
export function switchMic(room: Room, isMicOff: boolean): void {
  room.userHardwareState.change({ isMicOff });
  withdrawMicrophoneToast();
  unawaited(publishMic(room), tag);
}

export function switchCamera(room: Room, isCameraOff: boolean): void {
  room.userHardwareState.change({ isCameraOff });
  unawaited(publishCamera(room), tag);
}

/** Switches between the front and the back camera. */
export function switchCameraSide({ userHardwareState }: Room, isCameraFront: boolean): void {
  userHardwareState.change({ isCameraFront });
  unawaited(PortixSonari.switchFrontCamera({ bFront: isCameraFront }), tag);
  if (isCameraFront) unawaited(mirror(userHardwareState), tag);
}

/** Switches the beauty filter for the user's picture, in this meeting and in later ones. */
export function switchBeauty({ userHardwareState }: Room, isBeautyOff: boolean): void {
  userHardwareState.change({ isBeautyOff });
  unawaited(beautify(userHardwareState), tag);
  LocalDataManager.localDataManager.setBeautyOff(isBeautyOff);
}

/** Switches whether the user sees himself mirrored, in this meeting and in later ones. */
export function switchMirror({ userHardwareState }: Room, isMirrorOff: boolean): void {
  userHardwareState.change({ isMirrorOff });
  unawaited(mirror(userHardwareState), tag);
  LocalDataManager.localDataManager.setMirrorOff(isMirrorOff);
}

/** Starts or stops sending the user's sound, as the state says, and updates the member lists. */
export async function publishMic(room: Room): Promise<void> {
  const { members, userHardwareState } = room;
  const { isMicOff } = userHardwareState;
  members.setUserAudioStop(members.self.userId, isMicOff);
  if (!room.hasJoinedMedia) return;
  unawaited(KVAIUtils.handleAIDeduction(isMicOff), tag);
  const code = await PortixSonari.stopLocalAudioStream({ stopped: isMicOff });
  if (code === 0 || isMicOff || userHardwareState.isMicOff || !room.hasJoinedMedia) return;
  switchMic(room, true);
  tellWhyNot("microphone");
}

/** The same for the user's picture, which he also sees himself. It is only sent while the room shows cameras. */
export async function publishCamera(room: Room): Promise<void> {
  const { members, userHardwareState } = room;
  const isOff = () => userHardwareState.isCameraOff || !room.isCameraSeen;
  members.setUserVideoStop(members.self.userId, isOff());
  if (!room.hasJoinedMedia) return;
  if (isOff()) {
    await Promise.all([PortixSonari.stopLocalVideoStream({ stopped: true }), PortixSonari.stopVideoPreview()]);
    return;
  }
  const [, , code] = await Promise.all([
    PortixSonari.setVideoCaptureOrientation({ orientation: VideoCaptureOrientation.PORTRAIT }),
    PortixSonari.startVideoPreview(),
    PortixSonari.stopLocalVideoStream({ stopped: false }),
    beautify(userHardwareState),
    mirror(userHardwareState),
  ]);
  if (code === 0 || isOff() || !room.hasJoinedMedia) return;
  switchCamera(room, true);
  tellWhyNot("camera");
}

const reasons = {
  camera: { busy: "Room_camera_busy", missing: "Room_camera_missing", refused: "Setting_camera" },
  microphone: { busy: "Room_micro_busy", missing: "Room_micro_missing", refused: "Setting_micro" },
} as const;

/** Tells the user why his device has not opened. */
export function tellWhyNot(device: Device): void {
  KVToast.show(getLocale(reasons[device][devices.whyClosed(device)]));
}

function beautify({ isBeautyOff }: UserHardwareState): Promise<number> {
  return PortixSonari.enableBeauty({ enable: !isBeautyOff, style: SonariBeautyLookUpTable.BASE });
}

function mirror({ isMirrorOff }: UserHardwareState): Promise<number> {
  return PortixSonari.setLocalVideoMirrorMode({
    mode: isMirrorOff ? VideoMirrorMode.BOTH_NO_MIRROR : VideoMirrorMode.NO_MIRROR,
  });
}
