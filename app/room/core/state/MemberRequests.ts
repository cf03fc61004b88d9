import { makeAutoObservable } from "mobx";
import { withBits } from "../../../core/bits";
import { type Device, deviceBits } from "./Device";
import type { OnlineUser } from "./OnlineUser";
import type { RoomMembers } from "./RoomMembers";

/** Members who ask the host for the microphone or the camera. */
export class MemberRequests {
  /** The host has not looked at the last request. */
  private isUnseen = false;
  /** Whoever asked, the first one first. */
  private uids: readonly string[] = [];

  constructor(private readonly members: RoomMembers) {
    makeAutoObservable(this, {}, { name: "MemberRequests", deep: false });
  }

  get requestingList(): readonly OnlineUser[] {
    return this.uids
      .flatMap((uid) => this.members.getUser(uid) ?? [])
      .filter(({ isRequestingMic, isRequestingCamera }) => isRequestingMic || isRequestingCamera);
  }

  /** There are requests that the host has not looked at. */
  get applyListRedDot(): boolean {
    return this.isUnseen && this.requestingList.length > 0;
  }

  setNeedApplyListRedDot(isNeeded: boolean): void {
    this.isUnseen = isNeeded;
  }

  /** Somebody asks, or his request is settled: `handled`. */
  setUserApplyStatus(uid: string, handled: boolean, device: Device): void {
    const user = this.members.getUser(uid);
    if (!user) return;
    const isNew = !handled && !this.requestingList.includes(user);
    user.change({ sysNoteFlag: withBits(user.sysNoteFlag, deviceBits[device], !handled) });
    if (!isNew) return;
    this.uids = [...this.uids.filter((other) => other !== user.userId), user.userId];
    this.isUnseen = true;
  }

  /** Everybody who asks, as the server lists them. */
  load(requests: readonly { member: string; sysNoteFlag: number }[]): void {
    for (const { member, sysNoteFlag } of requests) this.members.getUser(member)?.change({ sysNoteFlag });
    this.uids = requests.map(({ member }) => member);
    if (requests.length > 0) this.isUnseen = true;
  }
}
