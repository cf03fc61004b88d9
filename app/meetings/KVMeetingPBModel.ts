import type { MessageInitShape } from "@bufbuild/protobuf";
import { MeetingService } from "../../protocol/catalogue";
import type { MtgMemberStatus, meeting_cycle, RoomTemplateInfoSchema } from "../../protocol/generated/global_pb";
import { KVMeetingReport } from "../core/reports/KVMeetingReport";
import { signedIn } from "../core/signedIn";
import { send, toNothing, toRefusal } from "../requests/send";
import { MeetingList } from "./MeetingList";

/** The settings of a scheduled meeting. */
export interface MeetingPlan {
  title: string;
  /** In the zone "(UTC+08:00)", such as "2026-03-01 09:30:00". */
  beginTime: string;
  /** In seconds. */
  duration: number;
  /** As the form shows it: "(UTC+01:00)Central European Standard Time". */
  timeZone: string;
  /** As in "Europe/Berlin". */
  timeZoneId: string;
  cycle: meeting_cycle;
  isLive: boolean;
  /** The contacts of the invited members. */
  memberList: string[];
  maxmember: number;
  joinpasswd: string;
  hostpasswd: string;
  /** Bits of `RoomTemplateInfoFlag`: which devices are on when a member joins. */
  roomTemplateStatus: number;
  /** Bits of the same kind: whether members may join before the host, and again after a removal. */
  roomTemplateAuthority: number;
}

/** The fields that are sent both to schedule and to change a meeting. */
function fieldsOf(plan: MeetingPlan) {
  const { maxmember, joinpasswd, hostpasswd, roomTemplateStatus, roomTemplateAuthority, ...fields } = plan;
  const templateInfo: MessageInitShape<typeof RoomTemplateInfoSchema> = {
    maxmember,
    roomname: plan.title,
    fCallin: 0,
    joinpasswd,
    hostpasswd,
    roomTemplateStatus,
    roomTemplateAuthority,
  };
  return { ...fields, templateInfo };
}

const membersPerPage = 20;

/**
 * The user's meetings, and the requests sent outside the room. Only result code 0 means success. Requests to schedule,
 * change or cancel a meeting always return an answer, even when the network fails.
 */
export const KVMeetingPBModel = {
  listSCHMeeting: new MeetingList("reqSCHList", 0),
  listCycleMeeting: new MeetingList("reqCycleList", 1),
  /** For the agenda. */
  allMeetings: new MeetingList("reqAgendaList", 0),

  /** Starts a new meeting at once, with the user as its host. */
  reqMeetingJumpStart: () =>
    send(MeetingService.vmtgMtgmgrMeetingJumpstart, { comId: signedIn.companyId }).catch(toNothing),

  reqMeetingDetail: (meetingid: string) =>
    send(MeetingService.vmtgMtgmgrQueryMeetingExt, { meetingid }).catch(toNothing),

  /** When the user joined and left. */
  reqMeetingRecord: (meetingid: string) =>
    send(MeetingService.vmtgMtgmgrQueryMeetingMemberAction, { meetingid }).catch(toNothing),

  /** All members, or undefined when a page fails to load: saving an incomplete list would remove members. */
  async reqMeetingMemberList(meetingid: string): Promise<MtgMemberStatus[] | undefined> {
    const members: MtgMemberStatus[] = [];
    for (let pageIndex = 0; ; pageIndex += 1) {
      const page = { meetingid, rows: membersPerPage, pageIndex };
      const answer = await send(MeetingService.vmtgMtgmgrQueryMeetingMemberList, page).catch(toNothing);
      if (answer?.rescode !== 0) return undefined;
      members.push(...answer.memberStatus);
      if (answer.memberStatus.length < membersPerPage) return members;
    }
  },

  /** Schedules one meeting per `key`, so that a retry after a lost answer creates no second one. */
  reqOrderMeeting(plan: MeetingPlan, key: string) {
    const called = MeetingService.vmtgMtgmgrMeetingOrder;
    const ordering = async () => {
      const answer = await send(called, { ...fieldsOf(plan), comId: signedIn.companyId }, key);
      const { meetingid, rescode } = answer;
      KVMeetingReport.reportNewCreateResult(meetingid, rescode === 0 ? 1 : 2, rescode);
      return answer;
    };
    return ordering().catch(toRefusal(called));
  },

  /** The servers ignore `maxmember` here. */
  reqModifyMeeting: (meetingid: string, plan: MeetingPlan) =>
    send(MeetingService.vmtgMtgmgrMeetingModify, { meetingid, ...fieldsOf({ ...plan, maxmember: 100 }) }).catch(
      toRefusal(MeetingService.vmtgMtgmgrMeetingModify),
    ),

  reqMeetingCancel: (meetingid: string) =>
    send(MeetingService.vmtgMtgmgrMeetingCancle, { meetingid }).catch(
      toRefusal(MeetingService.vmtgMtgmgrMeetingCancle),
    ),
};
