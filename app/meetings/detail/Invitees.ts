import { makeAutoObservable } from "mobx";
import type { MeetingSummaryInfo } from "../../../protocol/generated/global_pb";
import type { MemberInfo } from "../../../protocol/generated/usergroup_pb";
import { getLocale } from "../../core/texts/KVLocale";
import { isInProgress } from "../isInProgress";
import { KVMeetingPBModel } from "../KVMeetingPBModel";

/** The members invited to the meeting of an open sheet. Not loaded for a meeting in progress. */
export class Invitees {
  /** Undefined until loaded. */
  members: readonly MemberInfo[] | undefined;

  constructor(private readonly meeting: MeetingSummaryInfo) {
    makeAutoObservable(this, {}, { name: "Invitees", deep: false });
    if (isInProgress(meeting)) this.members = [];
    else void this.load();
  }

  /** Returns the error text if loading fails. The old list stays then. */
  async load(): Promise<string | undefined> {
    if (isInProgress(this.meeting)) return undefined;
    const answer = await KVMeetingPBModel.reqMeetingDetail(this.meeting.meetingId);
    if (!answer) return getLocale("Sign_bad_network");
    if (answer.rescode !== 0) return answer.description;
    this.keep(answer.memberInfos);
    return undefined;
  }

  private keep(members: readonly MemberInfo[]): void {
    this.members = members;
  }
}
