/*
 * Measures what a media server changes for senders and viewers, and skips its tests where Janus is
 * not installed. The first test compares a sender's bytes and encoding time with one viewer and
 * with 60, the second the wait for a picture in a small and a large room. Both use a crowd page in
 * a browser of its own. The third sends a clock as a picture: `showClock` draws the time as
 * stripes, `delaysOf` reads them back at the viewer, and the difference is the delay.
 */
import type { Page } from "playwright-core";
import { test } from "vitest";
import { newPerson, openBrowser } from "../../e2e/support/browser";
import { type Member, TestMeeting } from "../../e2e/support/meeting";
import { setStage } from "../../e2e/support/stage";
import { startTestService } from "../../e2e/support/testService";
import { isJanusInstalled } from "../../service/media/server/JanusProcess";
import type { RunningService } from "../../service/startService";
import { middle, report } from "../measure";
import { enterCrowd } from "../support/enterCrowd";

const stage = setStage({ hasMediaServer: true });
/**
 * Writer and reader of the stripes share this number. 16 bits hold 65,536 ms, so a delay has to be
 * shorter than that to be read correctly.
 */
const bits = 16;
const testWithJanus = test.skipIf(!isJanusInstalled());

/**
 * Each call opens a browser, which the caller has to close as a whole, not just the page's
 * context.
 */
async function crowdPage(): Promise<Page> {
  // In a separate process, so that it does not slow down the measured page.
  return newPerson(await openBrowser(), `${stage.service.appOrigin}/e2e/pages/crowd.html`);
}

/** The bytes that the page sends and its encoding time, within this many seconds. */
async function sendingOf({ page }: Member, seconds: number): Promise<{ bytes: number; work: number }> {
  const read = () =>
    page.evaluate(async () => {
      const reports = await Promise.all(window.member.peers.map((peer) => peer.getStats()));
      const sent = reports.flatMap((one) => [...one.values()]).filter(({ type }) => type === "outbound-rtp");
      // A stream without the counter adds 0, as with audio, which has no encoding time in its
      // report.
      const sum = (name: string) => sent.reduce((total, entry) => total + (entry[name] ?? 0), 0);
      return { bytes: sum("bytesSent"), work: sum("totalEncodeTime") };
    });
  const before = await read();
  await page.waitForTimeout(1000 * seconds);
  const after = await read();
  // The counters run from the start of the streams, so only their growth belongs to the chosen
  // seconds.
  return { bytes: after.bytes - before.bytes, work: after.work - before.work };
}

testWithJanus("what a camera costs its owner with 60 viewers, against one", async () => {
  const meeting = new TestMeeting(stage.service);
  const sender = await meeting.enter(stage.browser);
  await sender.call("setVideoEncoderConfig", { mode: 2, playType: 3 });
  await sender.join();
  const page = await crowdPage();
  const around = { page, meeting, origin: stage.service.appOrigin };
  await enterCrowd(around, 1, [sender.uid]);
  // Connections start slowly and raise their rate; the wait keeps that phase out of both
  // measurements.
  await page.waitForTimeout(8000);
  const one = await sendingOf(sender, 8);
  // Joins the one viewer from before, which makes 60.
  await enterCrowd(around, 59, [sender.uid]);
  await page.waitForTimeout(8000);
  const many = await sendingOf(sender, 8);
  const watching = (await page.evaluate(() => window.crowd.frames())).filter((frames) => frames > 0).length;
  // Viewers without a picture would make the sender look cheaper than he is, so the result counts
  // only if all 60 have frames.
  if (watching !== 60) throw new Error(`Only ${watching} of 60 see the camera`);
  report("Sent to 60 viewers", { ours: many.bytes, baseline: one.bytes, unit: "bytes", aim: 1.2 });
  report("Encoded for 60 viewers", { ours: many.work, baseline: one.work, unit: "s", aim: 1.2 });
  await page.context().browser()?.close();
  await sender.page.context().close();
});

testWithJanus("the first picture after a join in a room of 60, against a room of two", async () => {
  const page = await crowdPage();
  const roomOf = async (count: number) => {
    const meeting = new TestMeeting(stage.service);
    const sender = await meeting.enter(stage.browser);
    await sender.join();
    // The sender and the later guest take two of the seats: a room of 60 gets a crowd of 58, a
    // room of two gets none.
    await enterCrowd({ page, meeting, origin: stage.service.appOrigin }, count - 2);
    return { meeting, sender };
  };
  const joinTime = async ({ meeting, sender }: Awaited<ReturnType<typeof roomOf>>) => {
    const guest = await meeting.enter(stage.browser);
    const start = await guest.page.evaluate((uid) => {
      // Requested before the join, so the picture can come as soon as the connection allows.
      void window.member.show([[uid]]);
      return performance.now();
    }, sender.uid);
    await guest.join({ devices: false });
    await guest.hears("onRemoteVideoPlay", { uid: sender.uid });
    // Uses the time noted in the page when the event came, so the test's own delay in noticing it
    // does not count.
    const seen = await guest.page.evaluate(
      () => window.member.heard.find(({ name }) => name === "onRemoteVideoPlay")?.at ?? 0,
    );
    // The guest leaves again, so the next round finds the room at the same size.
    await guest.page.context().close();
    return seen - start;
  };
  // Both rooms stay open through all rounds, so that either join runs beside the same background
  // load.
  const [small, large] = [await roomOf(2), await roomOf(60)];
  const ours: number[] = [];
  const baseline: number[] = [];
  for (let round = 0; round < 7; round += 1) {
    baseline.push(await joinTime(small));
    ours.push(await joinTime(large));
  }
  report("Join in a room of 60", { ours: middle(ours), baseline: middle(baseline), unit: "ms", aim: 1.3 });
  await page.context().browser()?.close();
});

/** From now on the camera shows the time as black and white stripes. */
function showClock({ page }: Member): Promise<void> {
  return page.evaluate((bits) => {
    const canvas = Object.assign(document.createElement("canvas"), { width: 640, height: 360 });
    const context = canvas.getContext("2d") as CanvasRenderingContext2D;
    setInterval(() => {
      const now = Date.now();
      for (let bit = 0; bit < bits; bit += 1) {
        // Stripe 0 on the left is the lowest bit. With 5 in the low bits, stripes 0 and 2 are
        // white and 1 is black. The shift works on the low 32 bits of the time, which include all
        // that are needed.
        context.fillStyle = (now >> bit) & 1 ? "white" : "black";
        context.fillRect((bit * 640) / bits, 0, 640 / bits, 360);
      }
    }, 50);
    navigator.mediaDevices.getUserMedia = async () => canvas.captureStream();
  }, bits);
}

/** The delay of the video when it is shown, in milliseconds. */
function delaysOf({ page }: Member, count: number): Promise<number[]> {
  return page.evaluate(
    async ([bits, count]) => {
      // One pixel per stripe: drawing the whole video into it shrinks each 40-pixel stripe to a
      // single one.
      const canvas = Object.assign(document.createElement("canvas"), { width: bits, height: 1 });
      const context = canvas.getContext("2d", { willReadFrequently: true }) as CanvasRenderingContext2D;
      const video = document.querySelector("video") as HTMLVideoElement;
      const delays: number[] = [];
      while (delays.length < count) {
        // Waits for a newly presented frame, so that the same picture is not simply read again.
        await new Promise((resolve) => video.requestVideoFrameCallback(resolve));
        const now = Date.now();
        context.drawImage(video, 0, 0, bits, 1);
        const { data } = context.getImageData(0, 0, bits, 1);
        // Reads the red value, the first of four per pixel. Compression blurs black and white, so
        // the middle of the range decides.
        const shown = Array.from({ length: bits }, (_, bit) => ((data[4 * bit] ?? 0) > 127 ? 2 ** bit : 0));
        // The mask keeps the result right when the clock has wrapped in between: with 3 now and
        // 65,533 shown, the difference of -65,530 becomes 6.
        delays.push((now - shown.reduce((sum, value) => sum + value)) & (2 ** bits - 1));
      }
      return delays;
    },
    [bits, count] as const,
  );
}

testWithJanus("from movement to movement, against the way from browser to browser", async () => {
  // Started without the media server option, so that it can serve as the way between browsers.
  const between = await startTestService();
  const delay = async (service: RunningService) => {
    const meeting = new TestMeeting(service);
    const [sender, viewer] = [await meeting.enter(stage.browser), await meeting.enter(stage.browser)];
    await showClock(sender);
    await sender.call("setVideoEncoderConfig", { mode: 2, playType: 3 });
    await sender.join();
    await viewer.join({ devices: false });
    await viewer.page.evaluate((uid) => window.member.show([[uid]]), sender.uid);
    await viewer.hears("onRemoteVideoPlay", { uid: sender.uid });
    // The first seconds are left out, until the video runs evenly.
    await viewer.page.waitForTimeout(5000);
    const delays = await delaysOf(viewer, 101);
    for (const { page } of [sender, viewer]) await page.context().close();
    return middle(delays);
  };
  // The order is baseline, ours, ours, baseline, so a machine that slowly gets faster or slower
  // affects both alike. The lower of each pair is reported.
  const baseline = [await delay(between)];
  const ours = [await delay(stage.service), await delay(stage.service)];
  baseline.push(await delay(between));
  report("From movement to movement", {
    ours: Math.min(...ours),
    baseline: Math.min(...baseline),
    unit: "ms",
    aim: 1.3,
  });
  await between.stop();
});
