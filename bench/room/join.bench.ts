import type { BrowserContext, Page } from "playwright-core";
import { test } from "vitest";
import { newPerson } from "../../e2e/support/browser";
import { type Member, TestMeeting } from "../../e2e/support/meeting";
import { press, signIn } from "../../e2e/support/signIn";
import { setStage } from "../../e2e/support/stage";
import { middle, report } from "../measure";

const stage = setStage();

/** Records when the page first shows a video, in milliseconds since it was opened. */
function watchForPicture(page: Page): Promise<void> {
  return page.evaluate(() => {
    window.firstPicture = new Promise((resolve) => {
      const look = () => {
        const videos = [...document.querySelectorAll("video")];
        const isSeen = videos.some((video) => video.getVideoPlaybackQuality().totalVideoFrames > 0);
        if (isSeen) resolve(performance.now());
        else setTimeout(look, 2);
      };
      look();
    });
  });
}

/** Joins with only the host calls that the app makes. */
async function joinWithoutApp(meeting: TestMeeting, other: string): Promise<number> {
  const { page, uid, token, room } = await meeting.enter(stage.browser);
  const seat = { chatRoomId: Number(room), extra: {} };
  await page.evaluate((seat) => window.member.call("leaveChatRoom", seat, "portix_chatto"), seat);
  await watchForPicture(page);
  const time = await page.evaluate(
    async ({ seat, token, uid, other }) => {
      const start = performance.now();
      await window.member.call("joinChatRoom", seat, "portix_chatto");
      await window.member.call("joinRoom", { token, roomName: String(seat.chatRoomId), uid });
      void window.member.call("stopLocalAudioStream", { stopped: false });
      void window.member.show([[other]]);
      return (await window.firstPicture) - start;
    },
    { seat, token, uid, other },
  );
  await page.context().close();
  return time;
}

/** In a new tab: a tab that was in a meeting returns to it. */
async function joinWithApp(context: BrowserContext, number: string): Promise<number> {
  const page = await context.newPage();
  await page.goto(stage.service.appOrigin);
  await press(page, "Join Meeting");
  await page.getByRole("textbox", { name: "Meeting ID" }).fill(number);
  await watchForPicture(page);
  const time = await page.getByRole("button", { name: "Join", exact: true }).evaluate(async (button: HTMLElement) => {
    const start = performance.now();
    button.click();
    return (await window.firstPicture) - start;
  });
  await page.close();
  return time;
}

test("from the tap on join to the first video of the other, against the same calls without the app", async () => {
  const page = await newPerson(stage.browser, stage.service.appOrigin);
  await signIn(page, stage.service, "13800000001", "Anna");
  /** Each join meets a member who has already joined, and whose video nobody has requested yet. */
  const joinOne = async (join: (meeting: TestMeeting, other: Member) => Promise<number>) => {
    const meeting = new TestMeeting(stage.service);
    const other = await meeting.enter(stage.browser);
    await other.join();
    await other.page.waitForTimeout(1000);
    const time = await join(meeting, other);
    await other.page.context().close();
    return time;
  };
  const ours: number[] = [];
  const baseline: number[] = [];
  for (let round = 0; round < 7; round += 1) {
    baseline.push(await joinOne((meeting, { uid }) => joinWithoutApp(meeting, uid)));
    ours.push(await joinOne((_, { room }) => joinWithApp(page.context(), room)));
  }
  report("First picture after a join", { ours: middle(ours), baseline: middle(baseline), unit: "ms", aim: 1.3 });
});

declare global {
  interface Window {
    firstPicture: Promise<number>;
  }
}
