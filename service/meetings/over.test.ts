import { expect, test } from "vitest";
import { MeetingService } from "../../protocol/catalogue";
import { meeting_cycle } from "../../protocol/generated/global_pb";
import { clockAt, timeText } from "../store/clock";
import { changeMeeting, findMeeting, MeetingStatus } from "../store/meetings";
import type { TestClient } from "../testing/TestClient";
import { startTestService } from "../testing/testService";

const { waiting, running, ended } = MeetingStatus;
const hour = 60;
const day = 24 * hour;

const inMinutes = (minutes: number) => timeText(clockAt(Date.now()).add({ minutes }));

async function listed(client: TestClient) {
  const window = { beginTime: inMinutes(-day), endTime: inMinutes(day), rows: 1 };
  return (await client.ask(MeetingService.vmtgMtgmgrQueryMeetingSchedule, window)).meetingInfo[0];
}

const leave = (client: TestClient, meetingid: string) =>
  client.call("portix_chatto", "leaveChatRoom", { chatRoomId: Number(meetingid) });

/** Each meeting lasts an hour. `begin` is in minutes from now; without it, the meeting is started at once. */
test.each<{ what: string; begin?: number; cycle?: number; host?: "ends" | "leaves"; list: number; isOpen: boolean }>([
  { what: "its host tries his camera on the day before", begin: day, host: "ends", list: waiting, isOpen: true },
  { what: "its host has ended it", begin: -10, host: "ends", list: ended, isOpen: false },
  { what: "everybody has left a little early", begin: -10, host: "leaves", list: waiting, isOpen: true },
  { what: "it goes on after a break", begin: -hour - 1, host: "leaves", list: waiting, isOpen: true },
  { what: "it took three hours", begin: -3 * hour, host: "leaves", list: ended, isOpen: true },
  { what: "nobody came yesterday", begin: -day, list: ended, isOpen: true },
  { what: "nobody came the day before", begin: -day - 2 * hour, list: ended, isOpen: false },
  { what: "it repeats", begin: -10, cycle: meeting_cycle.week, host: "ends", list: waiting, isOpen: true },
  { what: "it was started at once", host: "leaves", list: ended, isOpen: false },
])("when a meeting is over: $what", async ({ begin, cycle = 0, host, list, isOpen }) => {
  // A meeting that is started at once needs some time until its host has joined.
  const service = await startTestService({ times: { emptyRoom: begin === undefined ? 2 : 0.1 } });
  const [a, guest] = [await service.signIn("13800000001"), await service.guest()];
  let meetingid: string;
  if (begin === undefined) ({ meetingid } = await a.ask(MeetingService.vmtgMtgmgrMeetingJumpstart, {}));
  else {
    meetingid = service.meeting(a);
    changeMeeting(service.store, meetingid, { begin: inMinutes(begin), cycle });
  }
  if (host) {
    await a.join(meetingid);
    expect((await listed(a))?.status).toBe(running);
  }
  if (host === "ends") await a.ask(MeetingService.vmtgMtgmgrMeetingEnd, { meetingid });
  if (host === "leaves") await leave(a, meetingid);
  expect((await listed(a))?.status).toBe(list);
  await expect.poll(() => findMeeting(service.store, meetingid)?.status).not.toBe(running);
  expect((await listed(a))?.status).toBe(list);
  const { rescode } = await guest.ask(MeetingService.vmtgMtgmgrQueryMeetingMemberInfo, { meetingid });
  expect(rescode).toBe(isOpen ? 0 : 3630012);
});

test("a weekly meeting that runs past its end keeps its begin until everybody has left", async () => {
  const service = await startTestService();
  const a = await service.signIn("13800000001");
  const meetingid = service.meeting(a);
  const [today, nextWeek] = [inMinutes(-2 * hour), inMinutes(7 * day - 2 * hour)];
  changeMeeting(service.store, meetingid, { begin: today, cycle: meeting_cycle.week });
  await a.join(meetingid);
  const begin = async () =>
    (await a.ask(MeetingService.vmtgMtgmgrQueryMeeting, { meetingid })).meetingStatus?.beginTime;
  expect(await begin()).toBe(nextWeek);
  service.store.run("UPDATE attendance SET joined = joined - ?", 90 * 60_000);
  expect(await begin()).toBe(today);
  expect(await listed(a)).toMatchObject({ beginTime: today, status: running });
  await leave(a, meetingid);
  expect(await begin()).toBe(nextWeek);
});
