import type { Browser } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { screenUid } from "../protocol/uids";
import type { RunningService } from "../service/startService";
import { openBrowser } from "./support/browser";
import { type Member, TestMeeting } from "./support/meeting";
import { startTestService } from "./support/testService";

let service: RunningService;
let browser: Browser;

beforeAll(async () => {
  [service, browser] = await Promise.all([startTestService(), openBrowser()]);
});

afterAll(async () => {
  await browser.close();
  await service.stop();
});

test.each<[string, (member: Member) => unknown]>([
  [
    "the join runs",
    ({ page, ...join }) =>
      page.evaluate(({ uid, token, room }) => {
        void window.member.call("joinRoom", { uid, token, roomName: room });
        void window.member.call("stopLocalAudioStream", { stopped: false });
        void window.member.call("leaveRoom");
        void window.member.call("stopLocalVideoStream", { stopped: false });
      }, join),
  ],
  ["the devices open", (member) => member.join()],
  [
    "the own screen is shared",
    async (member) => {
      await member.join();
      await member.announceShare(true);
      await member.call("recordScreen", { uid: screenUid(member.uid), token: member.token, isStop: false });
    },
  ],
])("who leaves while %s sends nothing any more, and can join again", async (_, act) => {
  const meeting = new TestMeeting(service);
  const leaver = await meeting.enter(browser);
  const stayer = await meeting.enter(browser);
  await stayer.join();
  await act(leaver);
  await leaver.call("leaveRoom");
  await leaver.page.waitForTimeout(1000);
  const left = await leaver.page.evaluate(() => [
    ...window.member.tracks.map(({ readyState }) => readyState),
    ...window.member.peers.map(({ signalingState }) => signalingState),
  ]);
  expect(left.filter((state) => state !== "ended" && state !== "closed")).toEqual([]);

  await leaver.join();
  await leaver.page.evaluate((uid) => window.member.show([[uid]]), stayer.uid);
  await leaver.hears("onRemoteVideoPlay", { uid: stayer.uid });
});
