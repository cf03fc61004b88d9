import type { MessageInitShape } from "@bufbuild/protobuf";
import { MeetingService } from "../../protocol/catalogue";
import type { MtgMemberStatus, meeting_cycle, RoomTemplateInfoSchema } from "../../protocol/generated/global_pb";
import { KVMeetingReport } from "../core/reports/KVMeetingReport";
import { signedIn } from "../core/signedIn";
import { send, toNothing, toRefusal } from "../requests/send";
import { MeetingList } from "./MeetingList";

/** What a meeting is scheduled with. */
export interface MeetingPlan {
  title: string;
  /** In the zone "(UTC+08:00)", such as "2026-03-01 09:30:00". */
  beginTime: string;
  /** In seconds. */
  duration: number;
  timeZone: string;
  cycle: meeting_cycle;
  isLive: boolean;
  /** How to reach those who are invited. */
  memberList: string[];
  maxmember: number;
  joinpasswd: string;
  hostpasswd: string;
  /** Bits of `RoomTemplateInfoFlag`: the devices that are on at entry, and who may enter when. */
  roomTemplateStatus: number;
  roomTemplateAuthority: number;
}

/** What orders and changes have in common. */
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
 * The user's meetings, and what he asks for outside the room. Of the answers only result code 0 is a success; those to
 * orders, changes and cancellations come in any case.
 */
export const KVMeetingPBModel = {
  listSCHMeeting: new MeetingList("reqSCHList", 0),
  listCycleMeeting: new MeetingList("reqCycleList", 1),
  /** For the agenda. */
  allMeetings: new MeetingList("reqAgendaList", 0),

  /** Opens a meeting of one's own at once. */
  reqMeetingJumpStart: () =>
    send(MeetingService.vmtgMtgmgrMeetingJumpstart, { comId: signedIn.companyId }).catch(toNothing),

  reqMeetingDetail: (meetingid: string) =>
    send(MeetingService.vmtgMtgmgrQueryMeetingExt, { meetingid }).catch(toNothing),

  /** Who came and went. */
  reqMeetingRecord: (meetingid: string) =>
    send(MeetingService.vmtgMtgmgrQueryMeetingMemberAction, { meetingid }).catch(toNothing),

  /** All members, or nothing when one of their pages does not come: who saves a part of them loses the rest. */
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

  /** Orders one meeting for each `key`, however often it is sent: answers get lost. */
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

  /** The servers leave the number of members as it is. */
  reqModifyMeeting: (meetingid: string, plan: MeetingPlan) =>
    send(MeetingService.vmtgMtgmgrMeetingModify, { meetingid, ...fieldsOf({ ...plan, maxmember: 100 }) }).catch(
      toRefusal(MeetingService.vmtgMtgmgrMeetingModify),
    ),

  reqMeetingCancel: (meetingid: string) =>
    send(MeetingService.vmtgMtgmgrMeetingCancle, { meetingid }).catch(
      toRefusal(MeetingService.vmtgMtgmgrMeetingCancle),
    ),
};
