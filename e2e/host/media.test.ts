import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { Browser, Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import type { RunningService } from "../../service/startService";
import { openBrowser } from "../support/browser";
import { type Colour, writeCameraFile } from "../support/cameraFile";
import { onEachWay } from "../support/eachWay";
import { type Member, TestMeeting } from "../support/meeting";
import { patience } from "../support/patience";
import { startTestService } from "../support/testService";

onEachWay((hasMediaServer) => {
  const colours: Colour[] = ["red", "green", "blue"];
  const folder = mkdtempSync(join(tmpdir(), "kestova-cameras-"));
  let service: RunningService;
  let browsers: Browser[];
  let meeting: TestMeeting;
  let members: [Member, Member, Member];

  beforeAll(async () => {
    service = await startTestService({}, hasMediaServer);
    browsers = await Promise.all(
      colours.map((colour) => {
        const file = join(folder, `${colour}.y4m`);
        writeCameraFile(file, colour);
        return openBrowser(`--use-file-for-fake-video-capture=${file}`);
      }),
    );
    meeting = new TestMeeting(service);
    members = (await Promise.all(browsers.map((browser) => meeting.enter(browser)))) as typeof members;
  });

  afterAll(async () => {
    await Promise.all(browsers.map((browser) => browser.close()));
    await service.stop();
    rmSync(folder, { recursive: true });
  });

  /** Shows members to the first one: each page of the grid in its own view. */
  function show(pages: Member[][], fullScreen?: number): Promise<void> {
    const uids = pages.map((page) => page.map(({ uid }) => uid));
    return members[0].page.evaluate((shown) => window.member.show(shown.uids, shown.fullScreen), { uids, fullScreen });
  }

  /** Whether any video arrives. */
  async function receives({ page }: Member): Promise<boolean> {
    const received = () => page.evaluate(() => window.member.received("bytesReceived"));
    const before = await received();
    await page.waitForTimeout(500);
    return (await received()) > before;
  }

  test("three members see and hear each other", async () => {
    const [red, green, blue] = members;
    await red.page.evaluate(() => window.member.watchFrames());
    await Promise.all(members.map((member) => member.join()));
    await show([[green, blue]]);
    for (const { uid } of [green, blue]) await red.hears("onRemoteVideoPlay", { uid });
    const seen = () =>
      red.page.evaluate(() =>
        [...new Set(window.member.frames.map(({ colour, left }) => `${colour} at ${left}`))].sort(),
      );
    await expect.poll(seen).toEqual(["blue at 200", "green at 0"]);
    await red.page.waitForFunction(
      (uid) => window.member.volumesOf(uid).some((volume) => Number(volume) > 40),
      green.uid,
    );
  });

  // Retried, because a busy machine draws late.
  test("a video keeps playing when it moves", { retry: 5 }, async () => {
    const [red, green, blue] = members;
    const longestGap = async (act: () => unknown) => {
      const start = await red.page.evaluate(() => performance.now());
      await act();
      await red.page.waitForTimeout(1000);
      return red.page.evaluate((start) => window.member.longestGap("blue", start), start);
    };
    const quiet = await longestGap(() => {});
    const changes: [string, Member[][], number?][] = [
      ["full screen", [[green, blue]], 1],
      ["back in the grid", [[green, blue]]],
      ["another cell", [[blue, green]]],
      ["another page", [[green], [blue]]],
      ["both pages changed", [[blue], [green]]],
    ];
    for (const [name, pages, fullScreen] of changes) {
      expect(await longestGap(() => show(pages, fullScreen)), name).toBeLessThan(quiet + 300);
    }
  });

  test("a hidden video is not sent, and returns at once in the requested size", async () => {
    const [red, green] = members;
    await show([]);
    await expect.poll(() => receives(red)).toBe(false);
    const start = await red.page.evaluate(() => performance.now());
    await show([[green]]);
    await red.hears("onRemoteVideoPlay", { uid: green.uid }, start);
    const shares = () =>
      green.page.evaluate(() => {
        const senders = window.member.peers.flatMap((peer) => peer.getSenders());
        const sent = senders.filter(({ track }) => track?.kind === "video");
        return sent.map((sender) => sender.getParameters().encodings[0]?.scaleResolutionDownBy);
      });
    // 320 of 1280 pixels.
    expect(await shares()).toEqual([4]);

    await green.call("enableBeauty", { enable: true, style: 0 });
    await green.page.waitForFunction(() => {
      const sent = window.member.peers.flatMap((peer) => peer.getSenders()).map(({ track }) => track);
      return sent.some((track) => track?.kind === "video" && !window.member.tracks.includes(track));
    });
    await green.page.waitForTimeout(300);
    expect(await shares()).toEqual([4]);

    // Several changes at once, as when members join or leave together.
    await green.page.evaluate(() => {
      for (const mode of [3, 2, 1, 2]) void window.member.call("setVideoEncoderConfig", { mode, playType: 3 });
    });
    await expect.poll(shares).toEqual([2]);
    await green.call("enableBeauty", { enable: false, style: 0 });
  });

  test("a camera that is turned off and on while the viewer's line is blocked is seen again", async () => {
    const [red, green] = members;
    const standstill = red.page.evaluate(() => {
      const end = performance.now() + 1500;
      while (performance.now() < end);
      return end;
    });
    for (const stopped of [true, false]) await green.call("stopLocalVideoStream", { stopped });
    await red.hears("onRemoteVideoPlay", { uid: green.uid }, await standstill);
  });

  test("the first videos come before the page of a late member shows anybody, and end if it does not", async () => {
    const late = await meeting.enter(browsers[0] as Browser);
    // They come for two seconds only. On a busy machine the connection takes longer, so the page's time stands still.
    const { clock } = late.page;
    await clock.install();
    await clock.pauseAt(Date.now() + patience);
    await late.join();
    await expect.poll(() => receives(late)).toBe(true);
    await clock.runFor(2_500);
    await expect.poll(() => receives(late)).toBe(false);
  });

  test("a late member learns whose devices are on, and a muted member is silent", async () => {
    const [red, green, blue] = members;
    await green.switchDevices(false);
    const late = await meeting.enter(browsers[0] as Browser);
    await late.join();
    await late.hears("onRemoteVideoStopped", { uid: blue.uid, stopped: false });
    await red.hears("onRemoteAudioStopped", { uid: late.uid, stopped: false });
    const told = await late.page.evaluate(() => window.member.heard.filter(({ name }) => /Remote.*Stopped/.test(name)));
    expect(told.filter(({ data }) => data.uid === green.uid)).toEqual([]);
    const volumes = () => red.page.evaluate((uid) => window.member.volumesOf(uid), green.uid);
    await expect.poll(volumes).toEqual([0, 0, 0, 0]);

    await green.switchDevices(true);
    for (const event of ["onRemoteAudioStopped", "onRemoteVideoStopped"]) {
      await late.hears(event, { uid: green.uid, stopped: false });
    }

    // The system ends the microphone's track, and another microphone is available.
    const since = await late.page.evaluate(() => performance.now());
    await green.page.evaluate(() => {
      const track = window.member.tracks.findLast(({ kind, readyState }) => kind === "audio" && readyState === "live");
      track?.stop();
      track?.dispatchEvent(new Event("ended"));
    });
    await late.hears("onRemoteAudioStopped", { uid: green.uid, stopped: true }, since);
    await late.hears("onRemoteAudioStopped", { uid: green.uid, stopped: false }, since);

    await late.call("leaveRoom");
    for (const event of ["onRemoteAudioStopped", "onRemoteVideoStopped"]) {
      await red.hears(event, { uid: late.uid, stopped: true });
    }
    await red.hears("onUserOffline", { uid: late.uid, reason: 0 });
  });

  test("voices play again after a phone call has paused them, without a touch", async () => {
    const players = await members[0].page.evaluateHandle(async () => {
      const { play } = HTMLMediaElement.prototype;
      const players = new Set<HTMLMediaElement>();
      HTMLMediaElement.prototype.play = function () {
        if (this.srcObject && this instanceof HTMLAudioElement) players.add(this);
        return new Promise(() => {});
      };
      document.dispatchEvent(new Event("pointerup"));
      for (const player of players) player.pause();
      await new Promise((resolve) => setTimeout(resolve, 2_500));
      HTMLMediaElement.prototype.play = play;
      return [...players];
    });
    await expect.poll(() => players.evaluate((all) => all.map(({ paused }) => !paused))).toEqual([true, true]);
  });

  test("a member whose browser has no WebRTC joins without sound and video", async () => {
    const turnOff = (page: Page) => page.evaluate(() => Reflect.deleteProperty(window, "RTCPeerConnection"));
    const member = await meeting.enter(browsers[0] as Browser, "", turnOff);
    await member.join();
  });

  test.skipIf(!hasMediaServer)("who loses his rights reaches nobody, whatever his browser sends", async () => {
    const [red, green] = members;
    await show([[green]]);
    await expect.poll(() => receives(red)).toBe(true);
    const order = { room: red.room, host: red.uid, uid: green.uid };
    await red.page.evaluate(({ room, host, uid }) => window.member.takeDevices(room, host, uid), order);
    await expect.poll(() => receives(red)).toBe(false);
    // Also on a new connection.
    await green.page.evaluate(() => window.member.call("leaveRoom"));
    await green.join();
    await red.page.waitForTimeout(1000);
    expect(await receives(red)).toBe(false);
  });
});
