import { create } from "@bufbuild/protobuf";
import { makeAutoObservable, runInAction } from "mobx";
import { type MeetingSummaryInfo, MeetingSummaryInfoSchema, Rescode } from "../../../protocol/generated/global_pb";
import type { MemberInfo } from "../../../protocol/generated/usergroup_pb";
import { tryLater } from "../../../protocol/tryLater";
import { KvLocalPlugin } from "../../bridges/KvLocalPlugin";
import { mayAct } from "../../core/ClickUtil";
import { CommonAlert } from "../../core/CommonAlert";
import { meetingRoomManager } from "../../core/KVMeetingRoomManager";
import { KVToast } from "../../core/KVToast";
import { KVLogger, unawaited } from "../../core/log/KVLogger";
import { openDoor } from "../../core/navigation/doors";
import type { PushedPage } from "../../core/navigation/PageStack";
import { OneAtATime } from "../../core/OneAtATime";
import { KVMeetingReport } from "../../core/reports/KVMeetingReport";
import { signedIn } from "../../core/signedIn";
import { getLocale } from "../../core/texts/KVLocale";
import type { TextKey } from "../../core/texts/KVLocaleEn";
import { isIOS } from "../../platform/device/platformKind";
import { newId } from "../../platform/newId";
import { askOnce } from "../../requests/askOnce";
import { inviteMembers } from "../../requests/inviteMembers";
import { RoomTemplate } from "../../session/roomTemplate";
import { UserInfo } from "../../session/UserInfo";
import { KVMeetingInviteModel } from "../KVMeetingInviteModel";
import { KVMeetingPBModel, type MeetingPlan } from "../KVMeetingPBModel";
import { KVMeetingUtil } from "../KVMeetingUtil";
import { isBeyondLists } from "../MeetingList";
import { KVWriteCalendarUtil } from "./KVWriteCalendarUtil";
import { MeetingStart } from "./MeetingStart";

const tag = "TMeeting";

/** The state and actions of the form that schedules or changes a meeting. */
export class KVMeetingCreateEditIndexState {
  readonly start: MeetingStart;
  /** Topic, password and switches. */
  readonly room: RoomTemplate;
  /** In seconds. */
  duration = 3600;
  isLiveOn = false;
  readonly sending = new OneAtATime();
  /** Invited colleagues. For a new meeting, they are notified when it is scheduled. */
  invited: readonly MemberInfo[] = [];

  private readonly meetingInviteModel = new KVMeetingInviteModel();
  /** The same for each retry, so that a lost answer does not lead to a second meeting. */
  private readonly key = newId();
  private readonly openedAt = performance.now();
  private isFinished = false;

  constructor(
    readonly meetingInfo?: MeetingSummaryInfo,
    private readonly showDetails: (meeting: MeetingSummaryInfo) => void = () => {},
  ) {
    this.start = new MeetingStart(meetingInfo);
    makeAutoObservable(this, {}, { name: "KVMeetingCreateEditIndexState", deep: false });
    if (meetingInfo) {
      this.duration = meetingInfo.duration;
      this.isLiveOn = meetingInfo.liveStatus !== 0;
      this.room = new RoomTemplate({ roomId: meetingInfo.roomId });
      this.room.change({ roomname: meetingInfo.title });
      void this.loadInvited();
      unawaited(this.queryMeetingMember(meetingInfo.meetingId), tag);
    } else {
      this.room = new RoomTemplate();
    }
    void this.room.load();
    KVMeetingReport.reportNewMeetingCreatePageShown();
  }

  /** Zero becomes an hour. */
  setDuration(seconds: number): void {
    this.duration = seconds || 3600;
  }

  setLiveOn(isLiveOn: boolean): void {
    this.isLiveOn = isLiveOn;
  }

  /** Opens the address book. For an existing meeting, the address book sends the invitations itself. */
  async toInviteWidget(page: PushedPage): Promise<void> {
    if (!mayAct({ offline: "Sign_bad_network" })) return;
    const failure = this.meetingInfo && (await KVToast.whileWaiting(this.loadInvited()));
    if (page.stack.top !== page) return;
    if (failure) KVToast.show(failure);
    else await openDoor("addressBookInvite", this.invitation, page.stack);
  }

  /** Schedules or changes the meeting, then closes the page. */
  async actionCreateAndEdit(page: PushedPage): Promise<void> {
    await this.sending.run(async () => {
      if (isIOS()) await quietly(KvLocalPlugin.jumpToOpenCalendarAuthorization(KVMeetingUtil.langinfos()));
      if (!this.meetingInfo) KVMeetingReport.reportArrangeMeetingAlertClick(2);
      const { roomname } = this.room.settings;
      if (!roomname.trim()) KVToast.show(getLocale(roomname ? "Meeting_none_null_topic" : "Meeting_input_topic"));
      else if (mayAct({ offline: "Sign_bad_network" })) await this.send(page);
    });
  }

  showCancelDialog(page: PushedPage): void {
    const question = {
      title: getLocale("Meeting_confirm_delete"),
      leftButtonTitle: getLocale("Cancel"),
      rightButtonTitle: getLocale("EveryThing_delete"),
      confirm: () => void this.sending.run(() => this.actionCancel(page)),
    };
    CommonAlert.showAlert(question, page.stack);
  }

  dispose(): void {
    if (!this.meetingInfo && !this.isFinished) KVMeetingReport.reportArrangeMeetingAlertClick(1);
  }

  /** Loads the room's passwords and switches first: sending the form without them would erase them. */
  private async send(page: PushedPage): Promise<void> {
    const failure = await this.room.load();
    const { isOpenPassword, joinpasswd } = this.room.settings;
    if (failure) KVToast.show(failure);
    else if (isOpenPassword && !joinpasswd) KVToast.show(getLocale("Meeting_please_input_pwd"));
    else if (this.meetingInfo) await this.modify(this.meetingInfo, page);
    else await this.order(page);
  }

  private async order(page: PushedPage): Promise<void> {
    const { invited, plan, key } = this;
    const answer = await KVMeetingPBModel.reqOrderMeeting(plan, key);
    const { rescode, meetingid, meetingUrl } = answer;
    const { isMuteOnJoin, isCameraOffOnJoin } = this.room.settings;
    KVMeetingReport.reportNewMeetingCreateButtonClick({
      meetingId: meetingid,
      cycle: plan.cycle,
      hasPassword: plan.joinpasswd !== "",
      isMuteOnJoin,
      isCameraOffOnJoin,
      milliseconds: Math.trunc(performance.now() - this.openedAt),
    });
    if (rescode !== 0) {
      tellRefusal(answer, "Meeting_create_fail");
      return;
    }
    const invitation = invited.length > 0 ? await inviteMembers(meetingid, invited) : undefined;
    unawaited(KVMeetingUtil.reqMeetingList(), tag);
    const meeting = summaryOf(plan, meetingid, meetingUrl);
    const toCalendar = () => quietly(KVWriteCalendarUtil.openCalendar(meeting));
    if (isIOS()) await toCalendar();
    this.isFinished = true;
    page.remove();
    KVToast.show(getLocale("Meeting_create_success"));
    this.showUnlisted(meeting);
    if (invitation && invitation.rescode !== 0) KVToast.showInQueue(getLocale("Address_Book_Fail_To_Invite"));
    if (!isIOS()) await toCalendar();
  }

  private async modify(meeting: MeetingSummaryInfo, page: PushedPage): Promise<void> {
    const { plan } = this;
    const { meetingId } = meeting;
    const answer = await KVMeetingPBModel.reqModifyMeeting(meetingId, plan);
    unawaited(KVMeetingUtil.reqMeetingList(), tag);
    if (answer.rescode !== 0) {
      tellRefusal(answer, "Meeting_modify_meeting_fail");
      return;
    }
    page.remove();
    KVToast.show(getLocale("Meeting_modify_meeting_success"));
    const changed = summaryOf(plan, meetingId, answer.meetingUrl);
    this.showUnlisted(changed);
    await quietly(KVWriteCalendarUtil.updateCalendar(meeting, changed));
  }

  /** No list has a meeting that is so far ahead. Without its details, nobody would find its number and link. */
  private showUnlisted(meeting: MeetingSummaryInfo): void {
    // While the form was being sent, the user may have left it and joined a meeting.
    if (isBeyondLists(meeting.beginTime) && !meetingRoomManager.inMeeting) this.showDetails(meeting);
  }

  private async actionCancel(page: PushedPage): Promise<void> {
    const { meetingInfo } = this;
    if (!meetingInfo || !mayAct({ offline: "Sign_bad_network" })) return;
    const answer = await KVMeetingPBModel.reqMeetingCancel(meetingInfo.meetingId);
    unawaited(KVMeetingUtil.reqMeetingList(), tag);
    if (answer.rescode !== 0) {
      tellRefusal(answer, "Meeting_delete_fail");
      return;
    }
    page.remove();
    KVToast.show(getLocale("Meeting_deleted"));
    await quietly(KVWriteCalendarUtil.removeCalendar(meetingInfo));
  }

  private get plan(): MeetingPlan {
    const { start, duration, isLiveOn, meetingInviteModel } = this;
    const { roomname, ...template } = this.room.toSend();
    const { maxmember, joinpasswd, hostpasswd, roomTemplateStatus, roomTemplateAuthority } = template;
    return {
      title: roomname,
      beginTime: start.beginTime,
      duration,
      timeZone: start.zone.label + start.zone.name,
      timeZoneId: start.zone.id,
      cycle: start.cycle,
      isLive: isLiveOn,
      memberList: meetingInviteModel.getMemberContactList(),
      maxmember,
      joinpasswd,
      hostpasswd,
      roomTemplateStatus,
      roomTemplateAuthority,
    };
  }

  private get invitation() {
    return {
      meetingId: this.meetingInfo?.meetingId ?? "0",
      invited: this.invited,
      isOnMeeting: false,
      onClosed: (invited: readonly MemberInfo[]) => this.setInvited(invited),
    };
  }

  private setInvited(invited: readonly MemberInfo[]): void {
    runInAction(() => {
      this.invited = invited;
    });
  }

  private readonly loadInvited = askOnce(
    () => KVMeetingPBModel.reqMeetingDetail(this.meetingInfo?.meetingId ?? "0"),
    ({ memberInfos }) => this.setInvited(memberInfos),
  );

  private async queryMeetingMember(meetingId: string): Promise<void> {
    for (const { member, name } of (await KVMeetingPBModel.reqMeetingMemberList(meetingId)) ?? []) {
      this.meetingInviteModel.addInvitedList({ nick: name, contact: member === "0" ? name : member, uid: member });
    }
  }
}

/** Refusals whose own text does not say what the user can do here. */
const advice: Partial<Record<number, TextKey>> = {
  [tryLater]: "Meeting_too_many",
  [Rescode.Meeting_OutOfScope]: "Meeting_over_by_now",
  [Rescode.Meeting_Status]: "Meeting_under_way",
};

function tellRefusal({ rescode, description }: { rescode: number; description: string }, otherwise: TextKey): void {
  const key = advice[rescode];
  KVToast.show(key ? getLocale(key) : description || getLocale(otherwise));
}

/** A calendar error must not stop the meeting from being saved. */
function quietly(work: Promise<unknown>): Promise<unknown> {
  return work.catch((error) => KVLogger.logError(`The calendar took nothing: ${error}`, tag));
}

/** The meeting as sent, for the calendar and its details. */
function summaryOf(plan: MeetingPlan, meetingId: string, meetingUrl: string): MeetingSummaryInfo {
  const { title, beginTime, duration, timeZone, timeZoneId, cycle, joinpasswd: joinPasswd, isLive } = plan;
  const facts = { title, beginTime, duration, timeZone, timeZoneId, cycle, joinPasswd, meetingId, meetingUrl };
  const originator = { originateName: UserInfo.userInfo.nick, originatorUid: signedIn.uid };
  return create(MeetingSummaryInfoSchema, {
    ...facts,
    ...originator,
    roomId: meetingId,
    liveStatus: isLive ? 1 : 0,
  });
}
