import { compareStructural, computedStruct, makeAutoObservable } from "mobx";
import { realUid } from "../../../../protocol/uids";
import type { OnlineUser } from "./OnlineUser";
import { compareIds, compareTexts } from "./orderMembers";
import type { RoomMembers } from "./RoomMembers";
import type { RoomRights } from "./RoomRights";
import type { RoomShare } from "./RoomShare";

/** Whose videos are shown, in which order, on which page, and who fills the screen. */
export class VideoLayout {
  /** A member's uid, or the one of his shared screen. */
  fullScreenId: string | undefined;
  /** The host's order, which counts while he decides who is seen. Unknown until the server has told it. */
  private videoLayoutList: readonly string[] | undefined;
  /** The order that the server has. Unknown to somebody who has just become host. */
  private requestLayoutList: readonly string[] | undefined = [];

  constructor(
    private readonly members: RoomMembers,
    private readonly rights: RoomRights,
    private readonly share: RoomShare,
  ) {
    makeAutoObservable(
      this,
      { uidGroupMap: computedStruct, orderToTell: computedStruct },
      { name: "VideoLayout", deep: false },
    );
  }

  get videoList(): readonly OnlineUser[] {
    const { hostUser } = this.members;
    const followsHost = hostUser && this.rights.isVideoControl;
    const order = !followsHost ? this.orderByJoining(hostUser) : hostUser.isSelf ? this.ownOrder : this.hostsOrder;
    if (order.length > 0) return order;
    // Nobody looks into the dark without a name.
    return [hostUser?.hasVideoAuth ? hostUser : this.members.self];
  }

  /** The uids on each page of the grid. */
  get uidGroupMap(): readonly (readonly string[])[] {
    const size = this.share.isShareScreenModeAudience ? 3 : 4;
    const { uids } = this;
    return Array.from({ length: Math.ceil(uids.length / size) }, (_, page) =>
      uids.slice(page * size, (page + 1) * size),
    );
  }

  /** What the own user has decided as host, and the server does not know yet. */
  get orderToTell(): readonly string[] | undefined {
    const { uids } = this;
    return this.decides && this.videoLayoutList && !compareStructural(uids, this.requestLayoutList) ? uids : undefined;
  }

  setFullScreenId(uid: string | undefined): void {
    this.fullScreenId = uid;
  }

  /** The host has just begun to decide who is seen. */
  clearVideoLayout(): void {
    this.videoLayoutList = [];
  }

  /** The own user follows somebody as host: that one's video goes to the end, and everybody else keeps his place. */
  takeOver(former: string | undefined): void {
    // The former host may have changed his order just too late, so that it is seen by him alone.
    this.requestLayoutList = undefined;
    const { userId } = this.members.self;
    if (former === userId) return;
    const others = this.videoLayoutList?.filter((uid) => uid !== former && uid !== userId);
    this.videoLayoutList = former && others && this.videoLayoutList?.includes(former) ? [...others, former] : others;
  }

  /** The server tells the host's order. It tells the host himself, too, who may have changed it again by now. */
  onLayoutChanged(uids: readonly string[]): void {
    if (!this.decides) this.load(uids);
  }

  /** The order that the server keeps. One that the own user has given meanwhile goes before. */
  load(uids: readonly string[]): void {
    this.requestLayoutList = uids;
    if (!this.decides || !this.videoLayoutList) this.videoLayoutList = uids;
  }

  /** The server is being told. */
  told(uids: readonly string[]): void {
    this.requestLayoutList = uids;
    this.videoLayoutList = uids;
  }

  /** Somebody has left. */
  forget(uid: string): void {
    this.videoLayoutList = this.videoLayoutList?.filter((other) => other !== uid);
    if (this.fullScreenId && realUid(this.fullScreenId) === uid) this.fullScreenId = undefined;
  }

  private get uids(): string[] {
    return this.videoList.map(({ userId }) => userId);
  }

  private get decides(): boolean {
    return this.members.self.isHost && this.rights.isVideoControl;
  }

  private get hostsOrder(): OnlineUser[] {
    return (this.videoLayoutList ?? []).flatMap((uid) => this.members.getUser(uid) ?? []);
  }

  /** As host the user shows all who have the right. Who has just got it comes last, and he himself first. */
  private get ownOrder(): OnlineUser[] {
    const { self } = this.members;
    const places = new Map(this.videoLayoutList?.map((uid, place) => [uid, place]));
    const placeOf = (user: OnlineUser) => places.get(user.userId) ?? (user === self ? -1 : places.size);
    return this.orderByJoining(self).sort((a, b) => placeOf(a) - placeOf(b));
  }

  /** The host first, or without one the own member, then by the time of joining. */
  private orderByJoining(host: OnlineUser | undefined): OnlineUser[] {
    const first = host ?? this.members.self;
    return this.members.onlineList
      .filter(({ hasVideoAuth }) => hasVideoAuth)
      .sort(
        (a, b) =>
          Number(b === first) - Number(a === first) ||
          compareTexts(a.joinTime, b.joinTime) ||
          compareIds(a.userId, b.userId),
      );
  }
}
