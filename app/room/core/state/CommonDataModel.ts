import { action, computed, makeObservable, observable, observableRef } from "mobx";
import type { QueryMeetingRes } from "../../../../protocol/generated/meeting_pb";
import { MemberRequests } from "./MemberRequests";
import { RoomMembers } from "./RoomMembers";
import { RoomRights } from "./RoomRights";
import { RoomShare } from "./RoomShare";
import { UserHardwareState } from "./UserHardwareState";
import { VideoLayout } from "./VideoLayout";

const locked = 2;

/** The state of one open room. Whoever opens the room makes it, and disposes of it when the room closes. */
export class CommonDataModel {
  readonly meetingId: string;
  readonly roomId: string;

  readonly members = new RoomMembers();
  readonly rights = new RoomRights(this.members);
  readonly requests = new MemberRequests(this.members);
  readonly share = new RoomShare();
  readonly video = new VideoLayout(this.members, this.rights, this.share);
  readonly userHardwareState = new UserHardwareState();

  meetingInfo: QueryMeetingRes | undefined;
  /** The link that invites others. */
  meetingUrl = "";
  roomIsLock = false;

  /** The own media are in the meeting. */
  hasJoinedMedia = false;
  /** The user is asked whether the camera may start. Until he answers it stays as it is. */
  isCameraAlertShowing = false;
  /** The room's bars are shown. */
  isHoverShowing = false;
  /** Nobody sees the page, so it shows no videos. */
  needClear = false;

  constructor({ meetingId, roomId }: { meetingId: string; roomId: string }) {
    this.meetingId = meetingId;
    this.roomId = roomId;
    makeObservable(
      this,
      {
        meetingInfo: observableRef,
        meetingUrl: observable,
        roomIsLock: observable,
        hasJoinedMedia: observable,
        isCameraAlertShowing: observable,
        isHoverShowing: observable,
        needClear: observable,
        meetingTitle: computed,
        change: action,
        setMeetingInfo: action,
      },
      { name: "CommonDataModelBase" },
    );
  }

  get self() {
    return this.members.self;
  }

  get meetingTitle(): string {
    return this.meetingInfo?.meetingStatus?.title ?? "";
  }

  setMeetingInfo(info: QueryMeetingRes): void {
    this.meetingInfo = info;
    this.roomIsLock = info.meetingStatus?.status === locked;
  }

  change(
    facts: Partial<
      Pick<
        CommonDataModel,
        "meetingUrl" | "roomIsLock" | "hasJoinedMedia" | "isCameraAlertShowing" | "isHoverShowing" | "needClear"
      >
    >,
  ): void {
    Object.assign(this, facts);
  }
}
