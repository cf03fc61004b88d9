import { expect, test } from "vitest";
import { meeting_cycle } from "../../protocol/generated/global_pb";
import { clockAt, momentOf, timeText } from "../store/clock";
import { changeMeeting, MeetingStatus } from "../store/meetings";
import { startTestService } from "../testing/testService";

test("an invitation shows when its meeting takes place next, and whether it was cancelled", async () => {
  const service = await startTestService();
  const number = service.meeting(await service.signIn("13800000001"));
  const shown = async () => {
    const link = `${service.siteOrigin}/meeting-share?meetingid=${number}&starttime=1893456000000&duration=60`;
    const page = await (await fetch(link)).text();
    return [/data-start="(\d+)"/, /data-duration="(\d+)"/, /data-cancelled="(\w+)"/].map(
      (fact) => fact.exec(page)?.[1],
    );
  };
  const tomorrow = clockAt(Date.now()).add({ days: 1 }).round("minute");
  const begin = timeText(tomorrow.subtract({ days: 14 }));
  changeMeeting(service.store, number, { begin, duration: 1800, cycle: meeting_cycle.week });
  expect(await shown()).toEqual([String(momentOf(tomorrow)), "1800", "false"]);
  changeMeeting(service.store, number, { status: MeetingStatus.cancelled });
  expect(await shown()).toEqual([expect.any(String), "1800", "true"]);
});
