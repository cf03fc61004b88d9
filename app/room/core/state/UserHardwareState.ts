import { makeAutoObservable } from "mobx";
import { KVPermissionUtil } from "../../../core/phone/KVPermissionUtil";
import type { Device } from "./Device";
import type { Fields } from "./Fields";

/** The user's devices in one room. His rights and requests are in his `OnlineUser`. */
export class UserHardwareState {
  isMicOff = true;
  isCameraOff = true;
  isCameraFront = true;
  isBeautyOff = false;
  isMirrorOff = false;
  /** Whether the phone allows the app to use them. */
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
    // An invitation ends when the device is on.
    this.isMicInvited &&= this.isMicOff;
    this.isCameraInvited &&= this.isCameraOff;
  }

  /** Asks the user if needed, once for both devices. */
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
