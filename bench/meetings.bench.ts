/*
 * Measures the home tab's list of 1,000 meetings in two ways. The first test seeds the meetings,
 * loads the whole list in a browser and compares its slowest scrolling frame with that of a plain
 * list, using `scrollTo` to place both. The second runs the grouping code directly in Node and
 * compares it with the time conversions alone.
 */
import { create } from "@bufbuild/protobuf";
import type { Page } from "playwright-core";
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

async function scrollTo(page: Page, offset: number): Promise<void> {
  const rows = page.getByRole("list").first();
  // The scrolling element is the nearest ancestor of the first list that has `tabindex="0"`.
  // Without one, the call does nothing.
  await rows.evaluate((rows, offset) => rows.closest("[tabindex='0']")?.scrollTo(0, offset), offset);
  await page.waitForTimeout(200);
}

test("scrolling 1,000 meetings on the home tab, the script of the slowest frame against that of plain rows", async () => {
  const mobile = "13800000001";
  // Meetings of 30 minutes begin 40 minutes apart, so none overlap. The first begins in an hour
  // and the last, number 999, in 40,020 minutes, which is nearly 28 days ahead.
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
  const isAtEnd = async () => {
    // An offset far beyond the content is cut to the end of the list.
    await scrollTo(page, 1e6);
    return page.getByText("No more").isVisible();
  };
  // Every poll scrolls to the current end again, because the list may have grown since the last
  // one. Measuring starts once "No more" is visible.
  await expect.poll(isAtEnd, { timeout: 60_000, interval: 100 }).toBe(true);
  const plain = await newPerson(stage.browser, `${stage.service.appOrigin}/e2e/pages/kit.html?page=longList`);
  // The fastest of several alternating rounds: other programs can only slow them down.
  const times = { ours: Number.POSITIVE_INFINITY, baseline: Number.POSITIVE_INFINITY };
  for (let round = 0; round < 4; round += 1) {
    // Both lists go back to the top before either is measured, so each round begins at the same
    // place.
    await Promise.all([scrollTo(page, 0), scrollTo(plain, 0)]);
    times.ours = Math.min(times.ours, await slowestFrame(page));
    times.baseline = Math.min(times.baseline, await slowestFrame(plain));
  }
  report("Slowest frame of a list of meetings", { ...times, unit: "ms", aim: 2 });
});

test("grouping 1,000 meetings for the home tab, against their bare conversions", async () => {
  // The remainders keep every date valid: meeting 30 begins on `2026-03-03 06:00:00`. The pairs of
  // day and hour repeat after 168 meetings, so many share their beginning and the order is not
  // sorted by time.
  const meetings = Array.from({ length: count }, (_, at) =>
    create(MeetingSummaryInfoSchema, {
      meetingId: String(at),
      beginTime: `2026-03-${String((at % 28) + 1).padStart(2, "0")} ${String(at % 24).padStart(2, "0")}:00:00`,
    }),
  );
  const { timedMeetings, formarttedMeetingList } = MeetingIndexExtension;
  const times = { ours: Number.POSITIVE_INFINITY, baseline: Number.POSITIVE_INFINITY };
  for (let round = 0; round < 5; round += 1) {
    // One call per round: `timeOf` drops a warm-up and takes the median of three, and the loop
    // keeps the lowest of five such medians.
    const ours = await timeOf(1, () => formarttedMeetingList(timedMeetings(meetings)), 3);
    const baseline = await timeOf(
      1,
      () => meetings.map(({ beginTime }) => TimeUtil.otherZoneToLocalZone(beginTime, serverZone)),
      3,
    );
    times.ours = Math.min(times.ours, ours);
    times.baseline = Math.min(times.baseline, baseline);
  }
  report("Grouping meetings", { ...times, unit: "ms", aim: 1.5 });
});
