import { compareStructural, computedStruct, makeAutoObservable } from "mobx";
import { realUid } from "../../../../protocol/uids";
import type { OnlineUser } from "./OnlineUser";
import { compareIds, compareTexts } from "./orderMembers";
import type { RoomMembers } from "./RoomMembers";
import type { RoomRights } from "./RoomRights";
import type { RoomShare } from "./RoomShare";

/** Whose videos are shown, in which order and on which page, and which one is in full screen. */
export class VideoLayout {
  /** The uid of a member or of his shared screen. */
  fullScreenId: string | undefined;
  /** The host's order, used while he decides whose video is shown. `undefined` until the server has sent it. */
  private videoLayoutList: readonly string[] | undefined;
  /** The order that the server has. `undefined` if the user has just become host. */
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
    // Without any video, show at least one name.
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

  /** The order that the user has set as host and the server does not have yet. */
  get orderToTell(): readonly string[] | undefined {
    const { uids } = this;
    return this.decides && this.videoLayoutList && !compareStructural(uids, this.requestLayoutList) ? uids : undefined;
  }

  setFullScreenId(uid: string | undefined): void {
    this.fullScreenId = uid;
  }

  /** Called when the host starts to decide whose video is shown. */
  clearVideoLayout(): void {
    this.videoLayoutList = [];
  }

  /** Called when the user becomes host. The former host's video moves to the end, and the others keep their places. */
  takeOver(former: string | undefined): void {
    // The former host's last change may not have reached the server, so the order is sent again.
    this.requestLayoutList = undefined;
    const { userId } = this.members.self;
    if (former === userId) return;
    const others = this.videoLayoutList?.filter((uid) => uid !== former && uid !== userId);
    this.videoLayoutList = former && others && this.videoLayoutList?.includes(former) ? [...others, former] : others;
  }

  /** The server has sent the host's order. Ignored by the host himself, who may have changed it since. */
  onLayoutChanged(uids: readonly string[]): void {
    if (!this.decides) this.load(uids);
  }

  /** Loads the server's order. If the user is host and has set one himself, that one stays. */
  load(uids: readonly string[]): void {
    this.requestLayoutList = uids;
    if (!this.decides || !this.videoLayoutList) this.videoLayoutList = uids;
  }

  /** Called when the order is sent to the server. */
  told(uids: readonly string[]): void {
    this.requestLayoutList = uids;
    this.videoLayoutList = uids;
  }

  /** Removes a member who has left. */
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

  /**
   * The order when the user is host: everybody with the right to show video. New ones come last, the user himself
   * first.
   */
  private get ownOrder(): OnlineUser[] {
    const { self } = this.members;
    const places = new Map(this.videoLayoutList?.map((uid, place) => [uid, place]));
    const placeOf = (user: OnlineUser) => places.get(user.userId) ?? (user === self ? -1 : places.size);
    return this.orderByJoining(self).sort((a, b) => placeOf(a) - placeOf(b));
  }

  /** The host first (or the user himself, if there is none), then by the time of joining. */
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
