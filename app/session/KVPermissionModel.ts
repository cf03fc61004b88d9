import { makeAutoObservable } from "mobx";
import { hasBits } from "../core/bits";

/** The signed-in user's permissions. */
export class KVPermissionModel {
  static readonly permissionStore = new KVPermissionModel();

  /** A bit field. */
  permissionFlag = 0;

  constructor() {
    makeAutoObservable(this, {}, { name: "_KVPermissionModel", deep: false });
  }

  /** Whether he may broadcast his meetings. */
  get isOpenLive(): boolean {
    return hasBits(this.permissionFlag, 1);
  }

  setPermissionFlag(flag: number): void {
    this.permissionFlag = flag;
  }
}
