/*
 * Compares media between members with connections that the browser makes by itself. Three tests
 * measure the time until two members see and hear each other, the bytes that still arrive for a
 * picture nobody shows, and the processor time of a page with four videos. For the first and the
 * last, `barePages` supplies the baseline: two pages that pass their connection messages to each
 * other through the test. `untilBoth` can wait on either kind of page, since it looks for
 * `window.bare` first.
 */
import type { Browser, Page } from "playwright-core";
import { test } from "vitest";
import { newPerson, openBrowser } from "../../e2e/support/browser";
import { type Member, TestMeeting } from "../../e2e/support/meeting";
import { setStage } from "../../e2e/support/stage";
import { middle, report } from "../measure";

const stage = setStage({ webgl: true });

/** Two pages that are connected only to each other. */
async function barePages(second: Browser = stage.browser): Promise<[Page, Page]> {
  const address = `${stage.service.appOrigin}/e2e/pages/bare.html`;
  // The second page may live in another browser, which lets a test measure the processes of that
  // page apart from the first.
  const pages = [await newPerson(stage.browser, address), await newPerson(second, address)] as const;
  for (const [index, page] of pages.entries()) {
    // Index 0 gives page 1 and index 1 gives page 0.
    const other = pages[1 - index] as Page;
    // Carries messages from one page to the other by way of the test process, so the pair needs no
    // service for its signalling.
    await page.exposeFunction("tellOther", (message: never) =>
      other.evaluate((told) => window.bare.receive(told), message),
    );
  }
  // The copy turns the read-only pair into the tuple that the signature promises.
  return [...pages];
}

const devices = { audio: true, video: { width: 1280, height: 720, frameRate: 24 } };

/** Milliseconds until both pages have drawn a frame and received sound. */
async function untilBoth(pages: Page[], start: number): Promise<number> {
  // Runs inside the page, so it can use nothing from this module, just what it finds on `window`.
  const seesAndHears = async () => {
    const { bare, member } = window;
    const peers = bare?.peers ?? member.peers;
    // A bare page counts its drawn frames; a member's page has a picture once the event has been
    // heard.
    const isSeen = bare ? bare.frames > 0 : member.heard.some(({ name }) => name === "onRemoteVideoPlay");
    const reports = await Promise.all(peers.map((peer) => peer.getStats()));
    // Sound counts as received when at least one audio packet has come in over any of the
    // connections.
    const sound = reports
      .flatMap((report) => [...report.values()])
      .some(({ kind, type, packetsReceived }) => type === "inbound-rtp" && kind === "audio" && packetsReceived > 0);
    return isSeen && sound;
  };
  // The check runs about every 20 ms on both kinds of page, so ours and the baseline are rounded
  // up alike.
  await Promise.all(pages.map((page) => page.waitForFunction(seesAndHears, undefined, { polling: 20 })));
  return Date.now() - start;
}

test("the second member's join until both see and hear each other, against one bare connection", async () => {
  const ours: number[] = [];
  const baseline: number[] = [];
  for (let round = 0; round < 5; round += 1) {
    const meeting = new TestMeeting(stage.service);
    const first = await meeting.enter(stage.browser);
    const second = await meeting.enter(stage.browser);
    await first.join({ beauty: true });
    // Both ask for each other's video before the second one joins, so the requests take none of
    // the measured time.
    for (const [one, other] of [
      [first, second],
      [second, first],
    ] as const)
      await one.page.evaluate((uid) => window.member.show([[uid]]), other.uid);
    const start = Date.now();
    await second.join({ beauty: true });
    ours.push(await untilBoth([first.page, second.page], start));
    // Closed before the bare pair starts, so that the two do not compete for the processor.
    for (const { page } of [first, second]) await page.context().close();

    const pages = await barePages();
    // The first page opens its devices before the clock starts, as the first member joined before
    // it. The second page's devices are part of the time, just as its join is above.
    await pages[0].evaluate((wanted) => window.bare.openDevices(wanted), devices);
    const bareStart = Date.now();
    await pages[1].evaluate((wanted) => window.bare.openDevices(wanted), devices);
    await pages[1].evaluate(() => window.bare.offer(0));
    baseline.push(await untilBoth(pages, bareStart));
    for (const page of pages) await page.context().close();
  }
  report("Second member's join", { ours: middle(ours), baseline: middle(baseline), unit: "ms", aim: 2 });
});

test("the bytes of a video that a member does not show, against one that he shows", async () => {
  const meeting = new TestMeeting(stage.service);
  const [sender, viewer] = [await meeting.enter(stage.browser), await meeting.enter(stage.browser)];
  await sender.join();
  await viewer.join();
  // Sets what the viewer shows, lets the change settle for a second, then returns how much the
  // byte counter grows in three seconds.
  const bytesIn = async (pages: string[][]) => {
    await viewer.page.evaluate((shown) => window.member.show(shown), pages);
    await viewer.page.waitForTimeout(1000);
    const before = await viewer.page.evaluate(() => window.member.received("bytesReceived"));
    await viewer.page.waitForTimeout(3000);
    return (await viewer.page.evaluate(() => window.member.received("bytesReceived"))) - before;
  };
  const baseline = await bytesIn([[sender.uid]]);
  // The empty list takes the picture away again, so this has to come after the baseline was taken.
  report("Picture not shown", { ours: await bytesIn([]), baseline, unit: "bytes", aim: 0 });
  for (const { page } of [sender, viewer]) await page.context().close();
});

test("the processor time of a page that shows four videos, against a bare page with the same four", async () => {
  // A browser of its own, so that the processes counted below belong to the viewer and not to the
  // senders.
  const viewing = await openBrowser();
  const session = await viewing.newBrowserCDPSession();
  const total = async () => {
    const { processInfo } = await session.send("SystemInfo.getProcessInfo");
    // The counters run up from the start of each process, which is why `work` takes the difference
    // of two sums.
    return processInfo.reduce((sum, { cpuTime }) => sum + cpuTime, 0);
  };
  /** Seconds of processor time that all processes of the browser use within ten seconds. */
  const work = async () => {
    // Leaves out the load of starting the videos.
    await new Promise((resolve) => setTimeout(resolve, 3000));
    const before = await total();
    await new Promise((resolve) => setTimeout(resolve, 10_000));
    return (await total()) - before;
  };

  const meeting = new TestMeeting(stage.service);
  const four: Member[] = [];
  for (let entered = 0; entered < 4; entered += 1) {
    const member = await meeting.enter(stage.browser);
    await member.call("setVideoEncoderConfig", { mode: 2, playType: 3 });
    await member.join();
    four.push(member);
  }
  const viewer = await meeting.enter(viewing);
  await viewer.join({ devices: false });
  const uids = four.map(({ uid }) => uid);
  await viewer.page.evaluate((shown) => window.member.show([shown]), uids);
  // Waits until all four videos play, otherwise the measurement could begin with fewer.
  for (const uid of uids) await viewer.hears("onRemoteVideoPlay", { uid });
  const ours = await work();
  // The viewer's page goes too, because the bare page is measured in the same browser next.
  for (const { page } of [viewer, ...four]) await page.context().close();

  const [sending, showing] = await barePages(viewing);
  // The camera gives 1280 by 720, so halving it sends 640 by 360.
  const limits = { maxBitrate: 500_000, maxFramerate: 20, scaleResolutionDownBy: 2 };
  await sending.evaluate(([wanted, limits]) => window.bare.openDevices(wanted, limits), [devices, limits] as const);
  // One page sends over four connections here, in place of four senders; the measured browser
  // still receives four videos.
  for (const index of [0, 1, 2, 3]) await sending.evaluate((index) => window.bare.offer(index), index);
  await showing.waitForFunction(() => window.bare.frames === 4);
  report("Four videos", { ours, baseline: await work(), unit: "s", aim: 1.3 });
  await viewing.close();
});
