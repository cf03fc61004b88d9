import type { MessageInitShape } from "@bufbuild/protobuf";
import { Temporal } from "temporal-polyfill";
import { MeetingService } from "../../protocol/catalogue";
import type { MeetingSummaryInfoSchema } from "../../protocol/generated/global_pb";
import { nextBegin } from "../../protocol/nextBegin";
import { type Answered, forAccounts, forSignedIn } from "../calls/define";
import type { Service } from "../calls/Service";
import { Refusal } from "../ground/results";
import { findAccount } from "../store/accounts";
import { staysOf } from "../store/attendance";
import { clockAt, readTime, timeText } from "../store/clock";
import { isOver, type Meeting, MeetingStatus, templateOf } from "../store/meetings";
import { knownMeeting } from "./meetingAccess";
import { meetingUrl } from "./meetingUrl";

/** The status that a locked meeting shows inside its room. */
const locked = 2;

/** One page of a list, counted from 0; empty past the end. */
export function pageOf<Item>(items: Item[], { rows, pageIndex }: { rows: number; pageIndex: number }) {
  if (rows === 0) throw new Refusal(3600001);
  const page = items.slice(pageIndex * rows, (pageIndex + 1) * rows);
  const totals = { rowsTotal: items.length, pagesTotal: Math.ceil(items.length / rows), rows: page.length, pageIndex };
  return { page, totals };
}

const schedule = forAccounts(MeetingService.vmtgMtgmgrQueryMeetingSchedule, (request, { service, uid }) => {
  const from = readTime(request.beginTime)?.subtract({ days: 1 });
  const to = readTime(request.endTime)?.add({ days: 1 });
  // The window is one of the device's clock, which may lie up to a day beside ours.
  if (!from || !to) throw new Refusal(3600001);
  const now = clockAt(Date.now());
  const { compare } = Temporal.PlainDateTime;
  const found = meetingsOf(service, uid, { from, to, repeatingOnly: request.cycleType === 1 })
    .map((meeting) => ({ meeting: service.rooms.seenFromOutside(meeting), begin: nextBegin(meeting, now) }))
    .filter(
      ({ meeting, begin }) => compare(begin, to) <= 0 && compare(begin.add({ seconds: meeting.duration }), from) >= 0,
    )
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

interface Wanted {
  from: Temporal.PlainDateTime;
  to: Temporal.PlainDateTime;
  repeatingOnly: boolean;
}

/**
 * What he organises and what he is invited to, unless it was cancelled or begins later. Single meetings of the past stay
 * in the store: there may be thousands.
 */
function meetingsOf({ store }: Service, uid: string, { from, to, repeatingOnly }: Wanted): Meeting[] {
  return store.rows<Meeting>(
    `SELECT * FROM meetings WHERE (organiser = ? OR number IN (SELECT meeting FROM invitations WHERE uid = ?))
     AND status <> ? AND begin <= ? AND (cycle > 0 OR datetime(begin, duration || ' seconds') >= ?) AND cycle >= ?`,
    uid,
    uid,
    MeetingStatus.cancelled,
    timeText(to),
    timeText(from),
    repeatingOnly ? 1 : 0,
  );
}

function summary(
  { settings }: Service,
  meeting: Meeting,
  beginTime: string,
): MessageInitShape<typeof MeetingSummaryInfoSchema> {
  return {
    meetingId: meeting.number,
    originatorUid: meeting.organiser,
    title: meeting.title,
    // A monthly one of the 31st begins on the 30th or 28th in other months.
    orderBeginTime: meeting.begin,
    beginTime,
    duration: meeting.duration,
    status: isOver(meeting) ? MeetingStatus.ended : meeting.status,
    timeZone: meeting.timeZone,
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
      beginTime: timeText(nextBegin(meeting, clockAt(Date.now()))),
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
