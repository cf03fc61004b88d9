import { action, makeObservable, observable } from "mobx";
import { hasBits } from "../core/bits";

/** What the service lets the signed-in user do. */
export class KVPermissionModel {
  static readonly permissionStore = new KVPermissionModel();

  /** Bits. */
  permissionFlag = 0;

  constructor() {
    makeObservable(this, { permissionFlag: observable, setPermissionFlag: action }, { name: "_KVPermissionModel" });
  }

  /** He may broadcast his meetings. */
  get isOpenLive(): boolean {
    return hasBits(this.permissionFlag, 1);
  }

  setPermissionFlag(flag: number): void {
    this.permissionFlag = flag;
  }
}
