import { makeAutoObservable } from "mobx";
import { MemberStatusFlag, type MtgMemberStatus } from "../../../../protocol/generated/global_pb";
import type { QueryMeetingRes } from "../../../../protocol/generated/meeting_pb";
import { UserInfo } from "../../../session/UserInfo";
import type { Fields } from "./Fields";
import { MemberRequests } from "./MemberRequests";
import type { OnlineUser } from "./OnlineUser";
import { RoomMembers } from "./RoomMembers";
import { type KVAllAuthInfo, RoomRights } from "./RoomRights";
import { RoomShare } from "./RoomShare";
import { UserHardwareState } from "./UserHardwareState";
import { VideoLayout } from "./VideoLayout";

const locked = 2;
const shareBits = MemberStatusFlag.MFShareScreen | MemberStatusFlag.MFWhiteboard | MemberStatusFlag.MFShareMedia;

interface EntryFacts {
  meetingId: string;
  roomId: string;
  /** The name for this meeting, if it differs from the profile's. */
  nick?: string | undefined;
  /** The user's own status, if the server sent it before he joined. */
  selfStatus?: MtgMemberStatus | undefined;
}

/** The state of one open room. It sends no requests: that is done in `exchange/`. */
export class CommonDataModel {
  readonly meetingId: string;
  readonly roomId: string;

  readonly members: RoomMembers;
  readonly rights: RoomRights;
  readonly requests: MemberRequests;
  readonly share = new RoomShare();
  readonly video: VideoLayout;
  readonly userHardwareState = new UserHardwareState();

  meetingInfo: QueryMeetingRes | undefined;
  /** The link that invites others. */
  meetingUrl = "";
  roomIsLock = false;
  /** The list of members has been loaded. */
  areMembersKnown = false;
  /** The room is connecting, for the first time or again. */
  isJoining = true;
  /** The media room is joined, so the user's sound and picture can be sent. */
  hasJoinedMedia = false;
  /** The browser blocks the others' sound until the user touches the page. */
  isSoundHeldBack = false;
  /** The user's network, or the service, has been away for some seconds. */
  isLineDown = false;
  /** The user is being asked whether the camera may start. Until he answers, it is not switched. */
  isCameraAlertShowing = false;
  /** The room shows cameras. While it does not, the user's camera stays off, whatever its switch says. */
  isCameraSeen = true;
  /** The room's bars are shown. */
  isHoverShowing = false;
  /** The app is not in the background. */
  isAppShown = true;

  /** A member who has left while sharing. He stays in the list until his share ends. */
  private departedSharer: string | undefined;

  constructor({ meetingId, roomId, nick, selfStatus }: EntryFacts) {
    this.meetingId = meetingId;
    this.roomId = roomId;
    const { userInfo } = UserInfo;
    this.members = new RoomMembers({ nick: nick || userInfo.nick, photo: userInfo.headUrl });
    this.rights = new RoomRights(this.members);
    this.requests = new MemberRequests(this.members);
    this.video = new VideoLayout(this.members, this.rights, this.share);
    makeAutoObservable(this, {}, { name: "CommonDataModelBase", deep: false });
    if (selfStatus) this.applyStatus(selfStatus);
  }

  /** The user himself, as a member: with his rights, his role and his requests. */
  get self(): OnlineUser {
    return this.members.self;
  }

  get meetingTitle(): string {
    return this.meetingInfo?.meetingStatus?.title ?? "";
  }

  /** The user may have joined with another number than the id that the servers use. */
  isThisMeeting(meetingId: string): boolean {
    return meetingId === this.meetingId || meetingId === this.meetingInfo?.meetingStatus?.meetingid;
  }

  change(facts: Partial<Fields<CommonDataModel>>): void {
    Object.assign(this, facts);
  }

  setMeetingInfo(info: QueryMeetingRes): void {
    this.meetingInfo = info;
    this.roomIsLock = info.meetingStatus?.status === locked;
  }

  addMember(uid: string): void {
    if (this.departedSharer === uid) this.departedSharer = undefined;
    this.members.add(uid);
  }

  removeMember(uid: string): void {
    if (this.share.shareUid === uid) {
      this.departedSharer = uid;
      return;
    }
    this.members.remove(uid);
    this.video.forget(uid);
  }

  /** Updates who is here. If the list is complete, members missing from it are removed and their shares end. */
  setPresent(uids: readonly string[], isComplete: boolean): void {
    const present = new Set(uids);
    const absent = this.members.onlineList.filter(({ userId, isSelf }) => !isSelf && !present.has(userId));
    for (const { userId } of isComplete ? absent : []) {
      this.updateShareStatus(0, userId, false);
      this.removeMember(userId);
    }
    for (const uid of uids) this.addMember(uid);
    this.areMembersKnown = true;
  }

  /** Applies a member's role, rights and share, as the server sends them. Ignored for members who have left. */
  applyStatus(status: MtgMemberStatus): void {
    const user = this.members.getUser(status.member);
    if (!user) return;
    const { roleType, memberType, sysNoteFlag, joinTime, MemberFAuthority: authority, MemberFStatus } = status;
    user.change({ roleType, memberType, sysNoteFlag, joinTime, authority, memberFStatus: MemberFStatus });
    const shared = MemberFStatus & shareBits;
    const isSharing = shared !== 0 && user.hasPresentationAuth && !user.isOnlyAudioUser;
    if (isSharing || this.share.shareUid === user.userId) this.updateShareStatus(shared, user.userId, isSharing);
  }

  markHostDidChange(newHostId: string): void {
    const former = this.members.hostUser;
    this.members.makeHost(newHostId);
    if (this.self.isHost) this.video.takeOver(former?.userId);
  }

  setAllFAthority(authority: number): KVAllAuthInfo {
    const changes = this.rights.setAllFAthority(authority);
    if (changes.isVideoChanged && this.rights.isVideoControl) this.video.clearVideoLayout();
    return changes;
  }

  updateShareStatus(shareStatus: number, uid: string, isShare: boolean): void {
    this.share.updateShareStatus(shareStatus, uid, isShare);
    const departed = this.departedSharer;
    if (!departed || this.share.shareUid === departed) return;
    this.departedSharer = undefined;
    this.removeMember(departed);
  }
}
