import { create, toBinary } from "@bufbuild/protobuf";
import { Temporal } from "temporal-polyfill";
import { MeetingService } from "../../protocol/catalogue";
import { meeting_cycle, RoomTemplateInfoSchema } from "../../protocol/generated/global_pb";
import { nextBegin } from "../../protocol/nextBegin";
import { isZone } from "../../protocol/ownZone";
import { tryLater } from "../../protocol/tryLater";
import { type Answered, checkLength, forAccounts, type SignedIn } from "../calls/define";
import { Refusal } from "../ground/results";
import { clockAt, readTime, timeText } from "../store/clock";
import {
  addMeeting,
  changeMeeting,
  type Meeting,
  MeetingStatus,
  type TemplateInfo,
  templateOf,
} from "../store/meetings";
import { noteOrder, orderedMeeting } from "../store/orders";
import { limitMembers, templateOfAccount } from "../store/templates";
import { organisedMeeting } from "./meetingAccess";
import { checkCount, checkTemplate } from "./meetingLimits";
import { meetingUrl } from "./meetingUrl";
import { refreshInvitees } from "./refreshLists";

/** What the forms for a new and for an existing meeting have in common. */
interface Form {
  title: string;
  beginTime: string;
  duration: number;
  timeZone: string;
  timeZoneId: string;
  cycle: meeting_cycle;
  isLive: boolean;
  templateInfo?: TemplateInfo | undefined;
}

type Plan = Pick<Meeting, "title" | "begin" | "duration" | "timeZone" | "timeZoneId" | "cycle" | "live">;

/** The meeting to change. Closes its room first if everybody has left, since a running meeting cannot be changed. */
function plannedMeeting(caller: SignedIn, number: string): Meeting {
  caller.service.rooms.closeIfLeft(organisedMeeting(caller, number));
  const meeting = organisedMeeting(caller, number);
  if (meeting.status === MeetingStatus.running) throw new Refusal(3630005);
  return meeting;
}

function readForm(
  { title, beginTime, duration, timeZone, timeZoneId, cycle, isLive, templateInfo }: Form,
  stored: TemplateInfo,
): Plan {
  if (!title.trim() || duration <= 0 || !readTime(beginTime)) throw new Refusal(3600001);
  checkLength(title, timeZone, timeZoneId);
  if (templateInfo) checkTemplate(templateInfo, stored);
  // Lists count in each meeting's zone. With one that does not exist, hundreds of them would hold up everybody.
  const zone = isZone(timeZoneId) ? timeZoneId : "";
  return { title, begin: beginTime, duration, timeZone, timeZoneId: zone, cycle, live: isLive ? 1 : 0 };
}

/** Allows one hour: forms take time, and clocks may be slow. The begin is not moved, as calendars have it already. */
function isTooLate({ begin, cycle }: Plan): boolean {
  const earliest = timeText(clockAt(Date.now()).subtract({ hours: 1 }));
  return cycle === meeting_cycle.once && begin <= earliest;
}

/** Whether its last occurrence has ended. */
function isPast(plan: Plan): boolean {
  const now = clockAt(Date.now());
  return Temporal.PlainDateTime.compare(nextBegin(plan, now).add({ seconds: plan.duration }), now) <= 0;
}

/** Changes a meeting to what a form says, even while members are inside. */
function change({ service }: SignedIn, meeting: Meeting, plan: Plan, template: TemplateInfo) {
  const { store, settings, rooms } = service;
  const changes = { ...plan, template: toBinary(RoomTemplateInfoSchema, template) };
  const room = rooms.find(meeting.number);
  if (room) room.save(changes);
  else changeMeeting(store, meeting.number, changes);
  refreshInvitees(service, meeting.number);
  return { meetingid: meeting.number, meetingUrl: meetingUrl(settings, { ...meeting, ...changes }) };
}

const order = forAccounts(MeetingService.vmtgMtgmgrMeetingOrder, (request, caller) => {
  const { service, uid, businessContext: key = "" } = caller;
  const { store, settings } = service;
  const own = templateOfAccount(store, uid, settings.maxMembers);
  const plan = readForm(request, own);
  checkLength(key);
  if (isTooLate(plan)) throw new Refusal(3600001);
  const template = request.templateInfo ?? create(RoomTemplateInfoSchema);
  limitMembers(template, own.maxMemberLimit);
  // After a lost answer, users send the form again, and may have changed it.
  const standing = orderedMeeting(store, uid, key);
  checkCount(store, uid, 0, standing?.number);
  if (standing) return change(caller, standing, plan, template);
  if (!service.mayPlan.take(uid)) throw new Refusal(tryLater);
  const meeting = store.together(() => {
    const ordered = addMeeting(store, { ...plan, organiser: uid, instant: 0 }, template);
    if (key) noteOrder(store, uid, key, ordered.number);
    return ordered;
  });
  return { meetingid: meeting.number, meetingUrl: meetingUrl(settings, meeting) };
});

const modify = forAccounts(MeetingService.vmtgMtgmgrMeetingModify, (request, caller) => {
  const meeting = plannedMeeting(caller, request.meetingid);
  if (meeting.status !== MeetingStatus.waiting || isPast(meeting)) throw new Refusal(3630019);

  const stored = templateOf(meeting);
  const plan = readForm(request, stored);
  // Pages that are open since before an update send no id.
  if (!plan.timeZoneId && plan.timeZone === meeting.timeZone) plan.timeZoneId = meeting.timeZoneId;
  // An unchanged begin may have passed, but not the end.
  const isMoved = plan.begin !== meeting.begin;
  if (isMoved && isTooLate(plan)) throw new Refusal(3600001);
  if (!isMoved && isPast(plan)) throw new Refusal(3630007);
  const template = request.templateInfo ?? create(RoomTemplateInfoSchema);
  template.maxmember = stored.maxmember;
  return change(caller, meeting, plan, template);
});

const cancel = forAccounts(MeetingService.vmtgMtgmgrMeetingCancle, (request, caller) => {
  const meeting = plannedMeeting(caller, request.meetingid);
  // Sent again after a lost answer.
  if (meeting.status === MeetingStatus.cancelled) return {};
  if (meeting.status !== MeetingStatus.waiting) throw new Refusal(3630012);
  changeMeeting(caller.service.store, meeting.number, { status: MeetingStatus.cancelled });
  refreshInvitees(caller.service, meeting.number);
  return {};
});

export const scheduling: Answered[] = [order, modify, cancel];
