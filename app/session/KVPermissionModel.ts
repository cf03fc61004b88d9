import { makeAutoObservable } from "mobx";
import { hasBits } from "../core/bits";

/** What the service lets the signed-in user do. */
export class KVPermissionModel {
  static readonly permissionStore = new KVPermissionModel();

  /** Bits. */
  permissionFlag = 0;

  constructor() {
    makeAutoObservable(this, {}, { name: "_KVPermissionModel", deep: false });
  }

  /** He may broadcast his meetings. */
  get isOpenLive(): boolean {
    return hasBits(this.permissionFlag, 1);
  }

  setPermissionFlag(flag: number): void {
    this.permissionFlag = flag;
  }
}
