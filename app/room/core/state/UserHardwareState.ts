import { makeAutoObservable } from "mobx";
import { KVPermissionUtil } from "../../../core/phone/KVPermissionUtil";
import type { Device } from "./Device";
import type { Fields } from "./Fields";

/** The own devices in one room. What the user may do with them, and what he asks for, stands in his member record. */
export class UserHardwareState {
  isMicOff = true;
  isCameraOff = true;
  isCameraFront = true;
  isBeautyOff = false;
  isMirrorOff = false;
  /** Whether the phone lets the app use them. */
  micPermission = false;
  cameraPermission = false;
  /** The host asks the user to switch them on. */
  isMicInvited = false;
  isCameraInvited = false;

  constructor() {
    makeAutoObservable(this, {}, { name: "_UserHardwareStateBase", deep: false });
  }

  isOff(device: Device): boolean {
    return device === "microphone" ? this.isMicOff : this.isCameraOff;
  }

  change(facts: Partial<Fields<UserHardwareState>>): void {
    Object.assign(this, facts);
    // What is on needs no invitation.
    this.isMicInvited &&= this.isMicOff;
    this.isCameraInvited &&= this.isCameraOff;
  }

  /** Asks the user if need be, and only once for both. */
  async checkPermission(): Promise<void> {
    const { camera: cameraPermission, microphone: micPermission } = await KVPermissionUtil.checkDevices();
    this.change({ cameraPermission, micPermission });
  }

  async checkMicPermission(): Promise<boolean> {
    const micPermission = await KVPermissionUtil.checkPermission("microphone");
    this.change({ micPermission });
    return micPermission;
  }

  async checkCameraPermission(): Promise<boolean> {
    const cameraPermission = await KVPermissionUtil.checkPermission("camera");
    this.change({ cameraPermission });
    return cameraPermission;
  }
}
