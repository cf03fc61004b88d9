import { create } from "@bufbuild/protobuf";
import { expect, test } from "vitest";
import { serverZone, TimeUtil } from "../app/core/time/TimeUtil";
import { MeetingIndexExtension } from "../app/meetings/list/MeetingIndexExtension";
import { newPerson } from "../e2e/support/browser";
import { signIn } from "../e2e/support/signIn";
import { setStage } from "../e2e/support/stage";
import { MeetingSummaryInfoSchema } from "../protocol/generated/global_pb";
import { seed } from "../service/seed";
import { report, timeOf } from "./measure";
import { slowestFrame } from "./support/slowestFrame";

const stage = setStage();
const count = 1000;

test("scrolling 1,000 meetings on the home tab, the script of the slowest frame against that of plain rows", async () => {
  const mobile = "13800000001";
  await seed(stage.service.store, {
    accounts: [{ key: "a", mobile, nick: "Ann" }],
    meetings: Array.from({ length: count }, (_, at) => ({
      key: String(at),
      organiser: "a",
      title: `Meeting ${at}`,
      begin: `+${at * 40 + 60}m`,
      minutes: 30,
    })),
  });
  const page = await newPerson(stage.browser, stage.service.appOrigin);
  await signIn(page, stage.service, mobile);
  const list = page.getByRole("list", { name: "Meeting agenda" });
  await list.waitFor();
  const scroll = (to: number) =>
    list.evaluate((rows, to) => {
      (rows.closest("[tabindex='0']") as HTMLElement).scrollTop = to;
    }, to);
  const isAtEnd = async () => {
    await scroll(1e6);
    return page.getByText("No more").isVisible();
  };
  await expect.poll(isAtEnd, { timeout: 60_000, interval: 100 }).toBe(true);
  await scroll(0);
  await page.waitForTimeout(500);
  const ours = await slowestFrame(page);

  const plain = await newPerson(stage.browser, `${stage.service.appOrigin}/e2e/pages/kit.html?page=longList`);
  await plain.getByText("Row 5", { exact: true }).waitFor();
  report("Slowest frame of a list of meetings", { ours, baseline: await slowestFrame(plain), unit: "ms", aim: 2 });
});

test("grouping 1,000 meetings for the home tab, against their bare conversions", async () => {
  const clock = (time: string) => TimeUtil.otherZoneToLocalZone(time, serverZone);
  const meetings = Array.from({ length: count }, (_, at) =>
    create(MeetingSummaryInfoSchema, {
      meetingId: String(at),
      beginTime: `2026-03-${String((at % 28) + 1).padStart(2, "0")} ${String(at % 24).padStart(2, "0")}:00:00`,
    }),
  );
  const { timedMeetings, formarttedMeetingList } = MeetingIndexExtension;
  const ours = await timeOf(3, () => formarttedMeetingList(timedMeetings(meetings, clock)));
  const baseline = await timeOf(3, () => meetings.map(({ beginTime }) => clock(beginTime)));
  report("Grouping meetings", { ours, baseline, unit: "ms", aim: 1.5 });
});
