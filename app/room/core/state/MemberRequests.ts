import { makeAutoObservable } from "mobx";
import { withBits } from "../../../core/bits";
import { type Device, deviceBits } from "./Device";
import type { OnlineUser } from "./OnlineUser";
import type { RoomMembers } from "./RoomMembers";

/** Members who ask the host to let them use the microphone or the camera. */
export class MemberRequests {
  /** The user has not seen the last request. */
  private isUnseen = false;
  /** The uids of the members who asked, in that order. */
  private uids: readonly string[] = [];

  constructor(private readonly members: RoomMembers) {
    makeAutoObservable(this, {}, { name: "MemberRequests", deep: false });
  }

  get requestingList(): readonly OnlineUser[] {
    return this.uids
      .flatMap((uid) => this.members.getUser(uid) ?? [])
      .filter(({ isRequestingMic, isRequestingCamera }) => isRequestingMic || isRequestingCamera);
  }

  /** There are requests that the user has not seen. */
  get applyListRedDot(): boolean {
    return this.isUnseen && this.requestingList.length > 0;
  }

  /** The same, but only for the host, who can grant them. */
  get isHostAsked(): boolean {
    return this.members.self.isHost && this.applyListRedDot;
  }

  setNeedApplyListRedDot(isNeeded: boolean): void {
    this.isUnseen = isNeeded;
  }

  /** A member asks for a device, or his request has been answered (`handled`). */
  setUserApplyStatus(uid: string, handled: boolean, device: Device): void {
    const user = this.members.getUser(uid);
    if (!user) return;
    const isNew = !handled && !this.requestingList.includes(user);
    user.change({ sysNoteFlag: withBits(user.sysNoteFlag, deviceBits[device], !handled) });
    if (!isNew) return;
    this.uids = [...this.uids.filter((other) => other !== user.userId), user.userId];
    this.isUnseen = true;
  }

  /** Loads all open requests from the server's list. */
  load(requests: readonly { member: string; sysNoteFlag: number }[]): void {
    for (const { member, sysNoteFlag } of requests) this.members.getUser(member)?.change({ sysNoteFlag });
    this.uids = requests.map(({ member }) => member);
    if (requests.length > 0) this.isUnseen = true;
  }
}
