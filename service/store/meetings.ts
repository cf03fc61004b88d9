import { randomInt } from "node:crypto";
import { create, fromBinary, type MessageInitShape, type MessageShape, toBinary } from "@bufbuild/protobuf";
import { meeting_cycle, RoomTemplateInfoSchema } from "../../protocol/generated/global_pb";
import { clockAt, momentOf, readTime, timeText } from "./clock";
import { inviteAgain, uninvite } from "./invitations";
import type { Store } from "./Store";

export const MeetingStatus = { waiting: 0, running: 1, ended: 3, cancelled: 4 } as const;

export type TemplateInfo = MessageShape<typeof RoomTemplateInfoSchema>;

/** A meeting as it is stored. Its number is also that of its room, its chat room and its media channel. */
export interface Meeting {
  number: string;
  organiser: string;
  title: string;
  /** Wall clock at +08:00, "yyyy-MM-dd HH:mm:ss"; for repeating meetings the first occurrence ever. */
  begin: string;
  /** Seconds. */
  duration: number;
  timeZone: string;
  /** The zone in which a repeating meeting keeps its hour, as in "Europe/Berlin". Older meetings have none. */
  timeZoneId: string;
  cycle: number;
  live: number;
  status: number;
  /** Started at once, without a plan. */
  instant: number;
  template: Uint8Array;
  /** The host's uid. He may not be inside. */
  host: string;
  locked: number;
  /** What members may use, as bits: 1 microphone, 2 camera. */
  rights: number;
  /** The uid of the last member who shared since the room was opened, or "0". */
  sharer: string;
}

/** The values that a meeting has while its room is closed. */
const fresh = { locked: 0, rights: 3, sharer: "0" };

type Plan = Pick<Meeting, "organiser" | "title" | "begin" | "duration" | "timeZone" | "cycle" | "live" | "instant"> &
  Partial<Pick<Meeting, "timeZoneId">>;

export function addMeeting(
  store: Store,
  plan: Plan,
  template: MessageInitShape<typeof RoomTemplateInfoSchema>,
): Meeting {
  const meeting: Meeting = {
    timeZoneId: "",
    ...plan,
    ...fresh,
    number: freeNumber(store),
    status: MeetingStatus.waiting,
    host: plan.organiser,
    template: toBinary(RoomTemplateInfoSchema, create(RoomTemplateInfoSchema, template)),
  };
  store.insert("meetings", meeting);
  return meeting;
}

/** Nine digits without a leading zero. */
function freeNumber(store: Store): string {
  for (;;) {
    const number = String(randomInt(100_000_000, 1_000_000_000));
    if (!findMeeting(store, number)) return number;
  }
}

export function findMeeting(store: Store, number: string): Meeting | undefined {
  return store.row<Meeting>("SELECT * FROM meetings WHERE number = ?", number);
}

/**
 * The condition for meetings that lists load. Its parameter is `earliestEnd()`, for single meetings: older ones are left
 * out, as there may be thousands.
 */
export const isListed = `status <> ${MeetingStatus.cancelled}
  AND (cycle > 0 OR datetime(begin, duration || ' seconds') >= ?)`;

/** Members may stay inside after the planned end, and where a phone is, yesterday may be today. */
export const earliestEnd = () => timeText(clockAt(Date.now()).subtract({ days: 2 }));

/** How many meetings of a user his lists load: those that he started at once, or the others. */
export function countListed(store: Store, { organiser, instant }: Pick<Meeting, "organiser" | "instant">, except = "") {
  const sql = `SELECT count(*) count FROM meetings WHERE organiser = ? AND instant = ? AND number <> ? AND ${isListed}`;
  return store.row<{ count: number }>(sql, organiser, instant, except, earliestEnd())?.count ?? 0;
}

/** Whether a user has meetings that are running or still to come. */
export function hasPlans(store: Store, organiser: string): boolean {
  const sql = `SELECT number FROM meetings WHERE organiser = ? AND status < ${MeetingStatus.ended} AND ${isListed}`;
  return store.row(sql, organiser, earliestEnd()) !== undefined;
}

export function runningMeetings(store: Store): Meeting[] {
  return store.rows<Meeting>("SELECT * FROM meetings WHERE status = ?", MeetingStatus.running);
}

export function changeMeeting(store: Store, number: string, changes: Partial<Omit<Meeting, "number">>): void {
  store.update("meetings", { number }, changes);
}

export function templateOf(meeting: Meeting): TemplateInfo {
  return fromBinary(RoomTemplateInfoSchema, meeting.template);
}

/** Resets everything that is valid only while the room is open. */
export function closeMeeting(store: Store, meeting: Meeting, why: "left" | "endedByHost"): void {
  const status = statusWhenEmpty(meeting, why);
  store.together(() => {
    changeMeeting(store, meeting.number, { ...fresh, host: meeting.organiser, status });
    for (const table of ["removals", "shareRights"]) {
      store.run(`DELETE FROM ${table} WHERE meeting = ?`, meeting.number);
    }
    if (meeting.cycle !== meeting_cycle.once) inviteAgain(store, meeting.number);
  });
}

/** Keeps a removed user out, and a guest also if he gets a new uid on the same device. */
export function keepOut(store: Store, number: string, uid: string, guestDevice: string): void {
  store.run("DELETE FROM shareRights WHERE meeting = ? AND uid = ?", number, uid);
  uninvite(store, number, uid);
  store.run("INSERT OR REPLACE INTO removals (meeting, uid, device) VALUES (?, ?, ?)", number, uid, guestDevice);
}

/** Finds a user's removal, and a guest's also after he got a new uid on the same device. */
const removalOf = "FROM removals WHERE meeting = ? AND (uid = ? OR (device = ? AND device <> ''))";

export function isKeptOut(store: Store, number: string, uid: string, guestDevice: string): boolean {
  return store.row(`SELECT uid ${removalOf}`, number, uid, guestDevice) !== undefined;
}

/** A removed user who was let in again counts as any other member. */
export function endRemoval(store: Store, number: string, uid: string, guestDevice: string): void {
  store.run(`DELETE ${removalOf}`, number, uid, guestDevice);
}

const hour = 3_600_000;

/** From when on an empty single meeting counts as over, by its planned begin and end. */
const overFrom = {
  left: (_begin: number, end: number) => end + 24 * hour,
  /** A host may test his camera on the day before, and end that meeting. The planned one still takes place. */
  endedByHost: (begin: number) => begin,
  /** Lists show it a little longer, so that members who are late or had a break find the number there. */
  listed: (_begin: number, end: number) => end + hour,
};

/** The status of a meeting while nobody is inside: waiting, or over. A repeating meeting always waits. */
export function statusWhenEmpty(meeting: Meeting, asked: keyof typeof overFrom = "left"): number {
  const { status, instant, cycle, duration } = meeting;
  if (status === MeetingStatus.ended || status === MeetingStatus.cancelled) return status;
  if (instant) return MeetingStatus.ended;
  if (cycle !== meeting_cycle.once) return MeetingStatus.waiting;
  const start = readTime(meeting.begin);
  const begin = start ? momentOf(start) : 0;
  return Date.now() < overFrom[asked](begin, begin + duration * 1000) ? MeetingStatus.waiting : MeetingStatus.ended;
}
