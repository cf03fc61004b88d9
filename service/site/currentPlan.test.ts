import { expect, test } from "vitest";
import { meeting_cycle } from "../../protocol/generated/global_pb";
import { beginStay } from "../store/attendance";
import { clockAt, momentOf, timeText } from "../store/clock";
import { changeMeeting, MeetingStatus } from "../store/meetings";
import { stopClock } from "../testing/stopClock";
import { startTestService } from "../testing/testService";

/** What the page of an invitation shows. The link names another time. */
async function shownAt(siteOrigin: string, meetingid: string) {
  const link = `${siteOrigin}/meeting-share?meetingid=${meetingid}&starttime=1893456000000&duration=60`;
  const page = await (await fetch(link)).text();
  return [/data-start="(\d+)"/, /data-duration="(\d+)"/, /data-cancelled="(\w*)"/].map((fact) => fact.exec(page)?.[1]);
}

test("an invitation shows when its meeting takes place now, and whether it was cancelled", async () => {
  const service = await startTestService();
  const { siteOrigin, store } = service;
  const organiser = await service.signIn("13800000001");
  const number = service.meeting(organiser);
  const now = clockAt(Date.now()).round("minute");
  const tomorrow = now.add({ days: 1 });
  const weekly = { duration: 1800, cycle: meeting_cycle.week };
  changeMeeting(store, number, { begin: timeText(tomorrow.subtract({ days: 14 })), ...weekly });
  expect(await shownAt(siteOrigin, number)).toEqual([String(momentOf(tomorrow)), "1800", "false"]);

  // It takes longer than planned.
  const begin = now.subtract({ minutes: 40 });
  changeMeeting(store, number, { begin: timeText(begin), ...weekly, status: MeetingStatus.running });
  beginStay(store, number, organiser.uid, momentOf(begin));
  expect(await shownAt(siteOrigin, number)).toEqual([String(momentOf(begin)), "1800", "false"]);

  changeMeeting(store, number, { status: MeetingStatus.cancelled });
  expect(await shownAt(siteOrigin, number)).toEqual([expect.any(String), "1800", "true"]);
});

test("whoever guesses numbers learns from invitations only what their links say", async () => {
  const service = await startTestService();
  const number = service.meeting(await service.signIn("13800000001"));
  stopClock();
  await Promise.all(Array.from({ length: 400 }, (_, guess) => shownAt(service.siteOrigin, String(guess + 1))));
  expect(await shownAt(service.siteOrigin, number)).toEqual(["1893456000000", "60", ""]);
});
