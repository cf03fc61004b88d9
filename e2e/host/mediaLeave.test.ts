import { expect, test } from "vitest";
import { screenUid } from "../../protocol/uids";
import { onEachWay } from "../support/eachWay";
import { type Member, TestMeeting } from "../support/meeting";
import { setStage } from "../support/stage";

onEachWay((hasMediaServer) => {
  const stage = setStage({ hasMediaServer });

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
  ])("a member who leaves while %s stops sending, and can join again", async (_, act) => {
    const meeting = new TestMeeting(stage.service);
    const leaver = await meeting.enter(stage.browser);
    const stayer = await meeting.enter(stage.browser);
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

  test("a page restored from the browser's cache reloads, since its meeting is over", async () => {
    const { page, ...member } = await new TestMeeting(stage.service).enter(stage.browser);
    await page.evaluate(
      ({ uid, token, room }) => window.member.call("joinRoom", { uid, token, roomName: room }),
      member,
    );
    // The browser asks before a user leaves the page of an open meeting. He has answered, and must not be asked again.
    await page.evaluate(() =>
      window.member.call("kickoffForegroundService", { isKickoff: "true" }, "kestova_deeplink"),
    );
    await page.touchscreen.tap(100, 100);
    const questions: string[] = [];
    page.on("dialog", (dialog) => {
      questions.push(dialog.type());
      void dialog.accept();
    });
    const loaded = page.waitForEvent("load");
    await page.evaluate(() => {
      for (const name of ["pagehide", "pageshow"]) dispatchEvent(new PageTransitionEvent(name, { persisted: true }));
    });
    await loaded;
    expect(questions).toEqual([]);
  });
});
