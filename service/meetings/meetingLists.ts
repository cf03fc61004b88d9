import type { Message } from "@bufbuild/protobuf";
import { Temporal } from "temporal-polyfill";
import { MeetingService } from "../../protocol/catalogue";
import type { MeetingSummaryInfo } from "../../protocol/generated/global_pb";
import { nextBegin } from "../../protocol/nextBegin";
import { type Answered, forAccounts, forSignedIn } from "../calls/define";
import type { Service } from "../calls/Service";
import { Refusal } from "../ground/results";
import { findAccount } from "../store/accounts";
import { firstArrival, staysOf } from "../store/attendance";
import { clockAt, readTime, timeText } from "../store/clock";
import { earliestEnd, isListed, type Meeting, MeetingStatus, templateOf } from "../store/meetings";
import { knownMeeting } from "./meetingAccess";
import { meetingUrl } from "./meetingUrl";

/** The status in answers about a locked meeting. It is never stored. */
const locked = 2;

/** One page of a list, counted from 0; empty past the end. */
export function pageOf<Item>(items: Item[], { rows, pageIndex }: { rows: number; pageIndex: number }) {
  if (rows === 0) throw new Refusal(3600001);
  const page = items.slice(pageIndex * rows, (pageIndex + 1) * rows);
  const totals = { rowsTotal: items.length, pagesTotal: Math.ceil(items.length / rows), rows: page.length, pageIndex };
  return { page, totals };
}

const schedule = forAccounts(MeetingService.vmtgMtgmgrQueryMeetingSchedule, (request, { service, uid }) => {
  const now = clockAt(Date.now());
  const latest = latestBegin(request, now);
  const { compare } = Temporal.PlainDateTime;
  const found = meetingsOf(service, uid, { latest, repeatingOnly: request.cycleType === 1 })
    .map((meeting) => ({ meeting, begin: shownBegin(service, meeting, now) }))
    .filter(({ begin }) => compare(begin, latest) <= 0)
    .sort((a, b) => compare(a.begin, b.begin) || Number(a.meeting.number) - Number(b.meeting.number));
  const { page, totals } = pageOf(found, request);
  const organisers = new Set(page.map(({ meeting }) => meeting.organiser));
  const names = new Map([...organisers].map((uid) => [uid, findAccount(service.store, uid)?.nick ?? ""]));
  const meetingInfo = page.map(({ meeting, begin }) => ({
    ...summary(service, meeting, timeText(begin)),
    originateName: names.get(meeting.organiser) ?? "",
  }));
  return { ...totals, meetingInfo };
});

/**
 * The device computes the end of the list by its own clock. That may differ from ours by up to a day, or be wrong, so
 * the list always includes today by our clock.
 */
function latestBegin({ endTime }: { endTime: string }, now: Temporal.PlainDateTime): Temporal.PlainDateTime {
  const end = readTime(endTime);
  if (!end) throw new Refusal(3600001);
  return (Temporal.PlainDateTime.compare(end, now) > 0 ? end : now).add({ days: 1 });
}

/**
 * While members are inside, a repeating meeting shows the begin of the occurrence that they joined, until the next one
 * begins.
 */
export function shownBegin({ store }: Service, meeting: Meeting, now: Temporal.PlainDateTime): Temporal.PlainDateTime {
  const came = meeting.status === MeetingStatus.running ? firstArrival(store, meeting.number) : undefined;
  if (came === undefined) return nextBegin(meeting, now);
  const { compare } = Temporal.PlainDateTime;
  const after = (begin: Temporal.PlainDateTime) => nextBegin(meeting, begin.add({ seconds: meeting.duration }));
  let begin = nextBegin(meeting, clockAt(came));
  for (let next = after(begin); compare(next, begin) > 0 && compare(next, now) <= 0; next = after(next)) begin = next;
  return begin;
}

/** The meetings that a user organises or is invited to. */
function meetingsOf(
  { store }: Service,
  uid: string,
  { latest, repeatingOnly }: { latest: Temporal.PlainDateTime; repeatingOnly: boolean },
): Meeting[] {
  return store.rows<Meeting>(
    `SELECT * FROM meetings WHERE (organiser = ? OR number IN (SELECT meeting FROM invitations WHERE uid = ?))
     AND begin <= ? AND cycle >= ? AND ${isListed}`,
    uid,
    uid,
    timeText(latest),
    repeatingOnly ? 1 : 0,
    earliestEnd(),
  );
}

function summary(
  { settings, rooms }: Service,
  meeting: Meeting,
  beginTime: string,
): Omit<MeetingSummaryInfo, keyof Message | "originateName"> {
  return {
    meetingId: meeting.number,
    originatorUid: meeting.organiser,
    title: meeting.title,
    // The first begin: in some months, `beginTime` of a monthly meeting of the 31st is on the 30th or 28th.
    orderBeginTime: meeting.begin,
    beginTime,
    duration: meeting.duration,
    status: rooms.seenFromOutside(meeting).status,
    timeZone: meeting.timeZone,
    timeZoneId: meeting.timeZoneId,
    cycle: meeting.cycle,
    liveStatus: meeting.live,
    joinPasswd: templateOf(meeting).joinpasswd,
    meetingUrl: meetingUrl(settings, meeting),
    roomId: meeting.number,
    liveUrl: "",
  };
}

const query = forSignedIn(MeetingService.vmtgMtgmgrQueryMeeting, (request, caller) => {
  const { store, settings, rooms } = caller.service;
  const meeting = rooms.seenFromOutside(knownMeeting(caller, request.meetingid));
  const { number } = meeting;
  return {
    meetingStatus: {
      meetingid: number,
      roomid: number,
      channelid: number,
      originatorUid: meeting.organiser,
      originatorName: findAccount(store, meeting.organiser)?.nick ?? "",
      title: meeting.title,
      beginTime: timeText(shownBegin(caller.service, meeting, clockAt(Date.now()))),
      duration: meeting.duration,
      status: meeting.locked ? locked : meeting.status,
      timezone: meeting.timeZone,
      cycle: meeting.cycle,
      liveState: meeting.live,
      ext: { JoinPasswd: templateOf(meeting).joinpasswd, MeetingUrl: meetingUrl(settings, meeting) },
    },
  };
});

const attendance = forAccounts(MeetingService.vmtgMtgmgrQueryMeetingMemberAction, (request, { service, uid }) => ({
  memberAction: staysOf(service.store, request.meetingid, uid).flatMap(({ joined, left }) =>
    left === null ? [] : [{ member: uid, joinTime: timeText(clockAt(joined)), leaveTime: timeText(clockAt(left)) }],
  ),
}));

export const meetingLists: Answered[] = [schedule, query, attendance];
