import { expect, test } from "vitest";
import { cannotCapture } from "../../app/platform/device/canCaptureScreen";
import { screenUid } from "../../protocol/uids";
import { openSharingBrowser } from "../support/browser";
import { onEachWay } from "../support/eachWay";
import { type Member, TestMeeting } from "../support/meeting";
import { setStage } from "../support/stage";

onEachWay((hasMediaServer) => {
  const stage = setStage({ hasMediaServer });

  async function twoMembers(
    query = "",
    browser = stage.browser,
  ): Promise<{ sharer: Member; viewer: Member; screen: string }> {
    const meeting = new TestMeeting(stage.service);
    const sharer = await meeting.enter(browser, query);
    const viewer = await meeting.enter(stage.browser);
    for (const member of [sharer, viewer]) await member.join({ devices: browser === stage.browser });
    await sharer.announceShare(true);
    return { sharer, viewer, screen: screenUid(sharer.uid) };
  }

  const outcomes = (sharer: Member) =>
    sharer.page.evaluate(() => {
      const told = window.member.heard.filter(({ name }) => name === "onRecordScreen");
      return told.map(({ data }) => data.success);
    });

  test.each([
    ["the app", (sharer: Member) => sharer.call("recordScreen", { isStop: true }), [true]],
    [
      "the browser's own bar",
      (sharer: Member) => sharer.page.evaluate(() => window.member.tracks.at(-1)?.dispatchEvent(new Event("ended"))),
      [true, false],
    ],
  ])("a shared screen is a second stream until %s ends it", async (_, end, told) => {
    const { sharer, viewer, screen } = await twoMembers();
    expect(await sharer.call("chooseScreen")).toBe(0);
    expect(await sharer.call("recordScreen", { uid: screen, token: sharer.token, isStop: false })).toBe(0);
    await viewer.page.evaluate((uid) => window.member.show([[uid]]), screen);
    await viewer.hears("onRemoteVideoPlay", { uid: screen });
    await end(sharer);
    await viewer.hears("onUserOffline", { uid: screen });
    await expect.poll(() => outcomes(sharer)).toEqual(told);
    expect(await sharer.page.evaluate(() => window.member.tracks.at(-1)?.readyState)).toBe("ended");
  });

  test("a screen choice that is refused or too late has no effect; without a screen the app is told", async () => {
    const { sharer, screen } = await twoMembers();
    const share = { uid: screen, token: sharer.token, isStop: false };
    const answers = await sharer.page.evaluate(async (share) => {
      const { call } = window.member;
      const answer = call("chooseScreen");
      await call("recordScreen", { isStop: true });
      const stopped = await answer;
      navigator.mediaDevices.getDisplayMedia = () => Promise.reject(new DOMException("", "NotAllowedError"));
      return [stopped, await call("chooseScreen"), await call("recordScreen", share)];
    }, share);
    expect(answers).toEqual([-1, -1, -1]);
    await expect.poll(() => outcomes(sharer)).toEqual([false]);
    expect(await sharer.page.evaluate(() => window.member.tracks.at(-1)?.readyState)).toBe("ended");
  });

  test("the app learns whether the user or the system refuses a screen", async () => {
    const { sharer } = await twoMembers();
    const choose = async (name: string, message: string) => {
      await sharer.page.evaluate(
        (reason) => {
          navigator.mediaDevices.getDisplayMedia = () => Promise.reject(new DOMException(reason.message, reason.name));
        },
        { name, message },
      );
      return sharer.call("chooseScreen");
    };
    expect(await choose("NotAllowedError", "Permission denied by user")).toBe(-1);
    expect(await choose("NotAllowedError", "Permission denied by system")).toBe(cannotCapture);
    expect(await choose("NotFoundError", "")).toBe(cannotCapture);
  });

  test("a page on which nothing moves is sent more than once a second", async ({ onTestFinished }) => {
    const sharers = await openSharingBrowser("Book");
    onTestFinished(() => sharers.close());
    const book = await (await sharers.newContext()).newPage();
    await book.setContent("<title>Book</title>");
    const { sharer, viewer, screen } = await twoMembers("", sharers);
    await sharer.call("chooseScreen");
    await sharer.call("recordScreen", { uid: screen, token: sharer.token, isStop: false });
    await viewer.page.evaluate((uid) => window.member.show([[uid]]), screen);
    await viewer.hears("onRemoteVideoPlay", { uid: screen });
    const frames = () => viewer.page.evaluate(() => window.member.received("framesDecoded"));
    // The first frames come faster.
    await viewer.page.waitForTimeout(2_000);
    const before = await frames();
    await viewer.page.waitForTimeout(6_000);
    expect((await frames()) - before).toBeGreaterThan(8);
  });

  test("on an iPhone the screen is chosen first", async () => {
    const { sharer, viewer, screen } = await twoMembers("?host.platform=ios");
    await sharer.page.evaluate(() => window.member.pickScreen());
    for (const [key, value] of Object.entries({ uid: screen, token: sharer.token, isScreenPushReady: "0" })) {
      await sharer.call("setUploadConfig", { groupId: "group", key, value });
    }
    await viewer.hears("onRemoteVideoStopped", { uid: screen, stopped: false });
    const local = (method: string, args: object) =>
      sharer.page.evaluate((call) => window.member.call(call.method, call.args as never, "kv_local_plugin"), {
        method,
        args,
      });
    expect(await local("getLocalValue", { key: "isScreenPushReady", appGroup: "group" })).toBe("1");
    await local("stopIOSScreenRecord", {});
    await viewer.hears("onUserOffline", { uid: screen });
  });
});
