import { beforeAll, expect, test } from "vitest";
import { onMediaServer } from "../support/eachWay";
import { mediaLine } from "../support/mediaLine";
import { type Member, TestMeeting } from "../support/meeting";
import { setStage } from "../support/stage";

/** Only with the media server: it sends at full rate, however slow the viewer's line is. */
onMediaServer(() => {
  const stage = setStage({ hasMediaServer: true });
  let sender: Member;
  let viewer: Member;
  let line: Awaited<ReturnType<typeof mediaLine>>;

  beforeAll(async () => {
    const meeting = new TestMeeting(stage.service);
    sender = await meeting.enter(stage.browser);
    viewer = await meeting.enter(stage.browser, "", async (page) => {
      line = await mediaLine(page);
    });
    await sender.call("setVideoEncoderConfig", { mode: 2, playType: 3 });
    for (const member of [sender, viewer]) await member.join();
    for (const [one, other] of [
      [sender, viewer],
      [viewer, sender],
    ] as const) {
      await one.page.evaluate((uid) => {
        window.member.watchFrames();
        void window.member.show([[uid]]);
      }, other.uid);
      await one.hears("onRemoteVideoPlay", { uid: other.uid });
    }
  });

  const width = () =>
    viewer.page.evaluate(() => Math.max(...[...document.querySelectorAll("video")].map((video) => video.videoWidth)));

  async function seeAgain(): Promise<void> {
    for (const { page } of [viewer, sender]) {
      const start = await page.evaluate(() => performance.now());
      await page.waitForFunction((since) => window.member.frames.some(({ at }) => at > since), start);
    }
  }

  test("a line too slow for full-size videos gets small ones", async () => {
    await expect.poll(width, { timeout: 10_000 }).toBe(640);
    line.kbitPerSecond = 300;
    await expect.poll(width, { timeout: 20_000 }).toBe(320);
    const frames = () => viewer.page.evaluate(() => window.member.frames.length);
    await viewer.page.waitForTimeout(6_000);
    const before = await frames();
    await viewer.page.waitForTimeout(3_000);
    expect((await frames()) - before).toBeGreaterThan(10);
    line.kbitPerSecond = 100_000;
  });

  test.each([
    ["a change of network", () => line.change()],
    ["a restart of a router", () => line.changePorts()],
  ])("after %s members see and hear each other again", async (_, disturb) => {
    disturb();
    await new Promise((resolve) => setTimeout(resolve, 2_000));
    await seeAgain();
  });

  test("a member who goes offline is shown as such, also if muted, and returns soon after reconnecting", async () => {
    await viewer.call("stopLocalAudioStream", { stopped: true });
    const [start = 0, viewerStart] = await Promise.all(
      [sender, viewer].map(({ page }) => page.evaluate(() => performance.now())),
    );
    line.kbitPerSecond = 0;
    await sender.hears("onNetworkQuality", { uid: viewer.uid, rxQuality: 6 }, start);
    await viewer.hears("onNetworkQuality", { uid: "0", rxQuality: 6 }, viewerStart);
    const heard = await sender.page.evaluate(() => window.member.heard);
    expect(heard.filter(({ data, at }) => at > start && data.uid === "0" && data.rxQuality === 6)).toEqual([]);
    line.kbitPerSecond = 100_000;
    await seeAgain();
  });
});
