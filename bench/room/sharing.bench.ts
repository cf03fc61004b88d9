/*
 * Measures in real browser pages how long a shared screen takes to become visible, once from the
 * sharer's choice and once from a late guest's entry. `noteTimes` plants a script that notes the
 * moments inside the pages, and the tests subtract them. The baselines run without the app's
 * sharing: the first makes the bare calls through `window.member`, the second shows a camera
 * instead of a screen. Cameras that would be seen too early stay closed, because the first video
 * of any kind counts as the picture. Of several rounds the fastest one is reported.
 */
import type { Page } from "playwright-core";
import { test } from "vitest";
import { newPerson } from "../../e2e/support/browser";
import { type Member, TestMeeting } from "../../e2e/support/meeting";
import { press } from "../../e2e/support/signIn";
import { setStage } from "../../e2e/support/stage";
import { screenUid } from "../../protocol/uids";
import { report } from "../measure";

const stage = setStage();
const rounds = 3;

/** Records when the user has chosen his screen, and when the page first shows a video: both since the epoch. */
async function noteTimes(page: Page): Promise<void> {
  // Only a busy machine needs this long, and this time is not measured.
  page.setDefaultNavigationTimeout(60_000);
  // Playwright runs this script in each document that loads from now on, before the page's own
  // scripts. A document that is already open doesn't get it, so `noteTimes` must come before the
  // navigation or be followed by a reload.
  await page.addInitScript(() => {
    // `performance.now()` alone counts from the opening of its own page. With `timeOrigin` added,
    // the times of two pages can be subtracted.
    const now = () => performance.timeOrigin + performance.now();
    // Bound, because the browser's method fails when it is called without its `mediaDevices`.
    const choose = navigator.mediaDevices.getDisplayMedia.bind(navigator.mediaDevices);
    navigator.mediaDevices.getDisplayMedia = async (wanted) => {
      const stream = await choose(wanted);
      // Noted after the choice has been made, so the time spent in the browser's own dialog
      // doesn't count.
      window.chosenAt = now();
      return stream;
    };
    window.pictureAt = new Promise((resolve) => {
      const look = () => {
        // A video element has a width of 0 until it knows the size of its picture, so an empty
        // element doesn't count.
        const isSeen = [...document.querySelectorAll("video")].some((video) => video.videoWidth > 0);
        if (isSeen) resolve(now());
        else setTimeout(look, 5);
      };
      look();
    });
  });
}

declare global {
  interface Window {
    chosenAt: number;
    pictureAt: Promise<number>;
  }
}

async function enterRoom(meeting: TestMeeting, isOnComputer = false): Promise<Page> {
  const computer = { viewport: { width: 1280, height: 720 }, hasTouch: false, isMobile: false };
  // The page starts blank so that the script of `noteTimes` is in place before the room page
  // loads.
  const page = await newPerson(stage.browser, "about:blank", isOnComputer ? computer : {});
  await noteTimes(page);
  await page.goto(`${stage.service.appOrigin}/e2e/pages/room.html`);
  await meeting.openRoom(page, { closeCamera: true });
  return page;
}

async function shareWithApp(): Promise<number> {
  const meeting = new TestMeeting(stage.service);
  const sharer = await enterRoom(meeting, true);
  const viewer = await enterRoom(meeting);
  // The second article shows that each side already sees both members, so the time of joining
  // stays out of the measurement.
  for (const page of [sharer, viewer]) await page.getByRole("article").nth(1).waitFor();
  await sharer.waitForTimeout(2000);
  await press(sharer, "Share Screen");
  return between(sharer, viewer);
}

/** Only the calls that the app makes on both sides. */
async function shareWithoutApp(): Promise<number> {
  const meeting = new TestMeeting(stage.service);
  const sharer = await meeting.enter(stage.browser, "", noteTimesAnew);
  const viewer = await meeting.enter(stage.browser, "", noteTimesAnew);
  for (const member of [sharer, viewer]) await member.join({ devices: false });
  const uid = screenUid(sharer.uid);
  // The viewer asks for the screen before it is shared, so the measured time doesn't include this
  // request.
  await viewer.page.evaluate((uid) => window.member.show([[uid]]), uid);
  await sharer.page.waitForTimeout(2000);
  await sharer.page.evaluate(
    async ({ uid, own, token, room }) => {
      const { call, announceShare } = window.member;
      await call("chooseScreen");
      await announceShare(room, own, true);
      await call("recordScreen", { uid, token, isStop: false });
    },
    { uid, own: sharer.uid, token: sharer.token, room: sharer.room },
  );
  return between(sharer.page, viewer.page);
}

async function noteTimesAnew(page: Page): Promise<void> {
  // `enter` hands over a page that may have loaded already. The reload makes the script run in it.
  await noteTimes(page);
  await page.reload();
}

async function between(sharer: Page, viewer: Page): Promise<number> {
  // This waits for the viewer's picture first. The sharer's choice comes before that picture, so
  // `chosenAt` is set by the time it is read. A choice at 1,000 and a picture at 1,450 give 450
  // ms.
  const shownAt = await viewer.evaluate(() => window.pictureAt);
  const time = shownAt - (await sharer.evaluate(() => window.chosenAt));
  // Closing both contexts ends the members' pages, so that the next round doesn't compete with
  // them.
  await Promise.all([sharer, viewer].map((page) => page.context().close()));
  return time;
}

test("from the choice of a screen to its first picture at a viewer, against the same calls without the app", async () => {
  const ours: number[] = [];
  const baseline: number[] = [];
  for (let round = 0; round < rounds; round += 1) {
    baseline.push(await shareWithoutApp());
    ours.push(await shareWithApp());
  }
  report("Shared screen", { ours: Math.min(...ours), baseline: Math.min(...baseline), unit: "ms", aim: 1.3 });
});

test("from a late guest's entry to the shared picture, against the first camera in a room without a share", async () => {
  // Lets one member show something, then times a guest who enters afterwards. Both kinds of round
  // share these steps and differ only in `show`.
  const enterTo = async (show: (other: Member) => Promise<unknown>) => {
    const meeting = new TestMeeting(stage.service);
    const other = await meeting.enter(stage.browser);
    await other.join({ devices: false });
    await show(other);
    await other.page.waitForTimeout(1000);
    const guest = await newPerson(stage.browser, "about:blank");
    await noteTimes(guest);
    await guest.goto(`${stage.service.appOrigin}/e2e/pages/room.html`);
    // The room page must have set up `window.room` before the clock starts, so loading the page is
    // not measured.
    await guest.waitForFunction(() => window.room);
    const seat = { ...meeting.invite(), more: { closeCamera: true } };
    const time = await guest.evaluate(async ({ uid, token, room, more }) => {
      const start = performance.timeOrigin + performance.now();
      // Not awaited: the clock stops at the first picture, whether or not entering has finished by
      // then.
      void window.room.enter(uid, token, room, more);
      return (await window.pictureAt) - start;
    }, seat);
    await Promise.all([guest, other.page].map((page) => page.context().close()));
    return time;
  };
  const shareScreen = async (sharer: Member) => {
    await sharer.call("chooseScreen");
    await sharer.announceShare(true);
    await sharer.call("recordScreen", { uid: screenUid(sharer.uid), token: sharer.token, isStop: false });
  };
  const ours: number[] = [];
  const baseline: number[] = [];
  for (let round = 0; round < rounds; round += 1) {
    baseline.push(await enterTo((other) => other.switchDevices(true)));
    ours.push(await enterTo(shareScreen));
  }
  report("Late guest", { ours: Math.min(...ours), baseline: Math.min(...baseline), unit: "ms", aim: 1.3 });
});
