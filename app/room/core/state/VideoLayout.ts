import { action, computed, computedStruct, makeObservable, observable, observableRef } from "mobx";
import { realUid } from "../../../../protocol/uids";
import type { OnlineUser } from "./OnlineUser";
import type { RoomMembers } from "./RoomMembers";
import type { RoomRights } from "./RoomRights";
import type { RoomShare } from "./RoomShare";

/** Whose videos are shown, in which order, on which page, and who fills the screen. */
export class VideoLayout {
  /** The host's order, as the server keeps it. It counts while he decides who is seen. */
  videoLayoutList: readonly string[] = [];
  private fullScreenUid: string | undefined;

  constructor(
    private readonly members: RoomMembers,
    private readonly rights: RoomRights,
    private readonly share: RoomShare,
  ) {
    makeObservable<VideoLayout, "fullScreenUid">(
      this,
      {
        videoLayoutList: observableRef,
        fullScreenUid: observable,
        videoList: computed,
        uidGroupMap: computedStruct,
        setFullScreenId: action,
        updateVideoLayoutList: action,
      },
      { name: "VideoLayout" },
    );
  }

  get videoList(): readonly OnlineUser[] {
    const { hostUser } = this.members;
    const order = hostUser && this.rights.isVideoControl ? this.hostsOrder(hostUser) : this.orderByJoining(hostUser);
    return order.length === 0 && hostUser?.hasVideoAuth ? [hostUser] : order;
  }

  /** The uids on each page of the grid. */
  get uidGroupMap(): readonly (readonly string[])[] {
    const size = this.share.isShareScreenModeAudience ? 3 : 4;
    const uids = this.videoList.map(({ userId }) => userId);
    return Array.from({ length: Math.ceil(uids.length / size) }, (_, page) =>
      uids.slice(page * size, (page + 1) * size),
    );
  }

  /** A member's uid, or the one of his shared screen. Nobody's once he has left. */
  get fullScreenId(): string | undefined {
    return this.fullScreenUid && this.members.getUser(this.fullScreenUid) ? this.fullScreenUid : undefined;
  }

  setFullScreenId(uid: string | undefined): void {
    this.fullScreenUid = uid;
  }

  updateVideoLayoutList(uids: readonly string[]): void {
    this.videoLayoutList = uids;
  }

  videoLayoutAddUser(uid: string): void {
    if (!this.videoLayoutList.includes(uid)) this.updateVideoLayoutList([...this.videoLayoutList, uid]);
  }

  videoLayoutRemoveUser(uid: string): void {
    this.updateVideoLayoutList(this.videoLayoutList.filter((other) => other !== uid));
  }

  /** Forgets somebody who left. */
  forget(uid: string): void {
    this.videoLayoutRemoveUser(uid);
    if (this.fullScreenUid && realUid(this.fullScreenUid) === uid) this.setFullScreenId(undefined);
  }

  private hostsOrder(host: OnlineUser): OnlineUser[] {
    const listed = this.videoLayoutList.flatMap((uid) => this.members.getUser(uid) ?? []);
    return host.isSelf && host.hasVideoAuth && !listed.includes(host) ? [host, ...listed] : listed;
  }

  /** The host first, or without one the own member, then by the time of joining. */
  private orderByJoining(host: OnlineUser | undefined): OnlineUser[] {
    const first = host ?? this.members.self;
    return this.members.onlineList
      .filter(({ hasVideoAuth }) => hasVideoAuth)
      .sort((a, b) => Number(b === first) - Number(a === first) || (a.joinTime < b.joinTime ? -1 : 1));
  }
}
