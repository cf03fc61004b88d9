/*
 * Measures how long a joining member waits for the first picture, once through the app and once
 * with the host calls alone. Both ways run in turn for seven rounds, and each join gets a new
 * meeting with one member already in it. The app's side uses one browser context that is signed in
 * beforehand, while the bare side enters with a new member each time.
 */
import { test } from "vitest";
import { newPerson } from "../../e2e/support/browser";
import { type Member, TestMeeting } from "../../e2e/support/meeting";
import { signIn } from "../../e2e/support/signIn";
import { setStage } from "../../e2e/support/stage";
import { middle, report } from "../measure";
import { joinWithApp, watchForPicture } from "../support/joinWithApp";

const stage = setStage();

/** Joins with only the host calls that the app makes. */
async function joinWithoutApp(meeting: TestMeeting, other: string): Promise<number> {
  const { page, uid, token, room } = await meeting.enter(stage.browser);
  const seat = { chatRoomId: Number(room), extra: {} };
  // Leaves the chat room before the clock starts, so that joining it again belongs to the measured
  // time.
  await page.evaluate((seat) => window.member.call("leaveChatRoom", seat, "portix_chatto"), seat);
  // Has to be set up before the join, because `window.firstPicture` is awaited below.
  await watchForPicture(page);
  const time = await page.evaluate(
    async ({ seat, token, uid, other }) => {
      const start = performance.now();
      // These two joins run one after the other, so their times add up.
      await window.member.call("joinChatRoom", seat, "portix_chatto");
      await window.member.call("joinRoom", { token, roomName: String(seat.chatRoomId), uid });
      // Neither this call nor the next is awaited: the measured time ends with the picture, not
      // with their answers.
      void window.member.call("stopLocalAudioStream", { stopped: false });
      void window.member.show([[other]]);
      return (await window.firstPicture) - start;
    },
    { seat, token, uid, other },
  );
  // A page left open would go on receiving video and slow down the next rounds.
  await page.context().close();
  return time;
}

test("from the tap on join to the first video of the other, against the same calls without the app", async () => {
  const page = await newPerson(stage.browser, stage.service.appOrigin);
  // Done once and outside the measured time; `joinWithApp` gets the context of this page in each
  // round.
  await signIn(page, stage.service, "13800000001", "Anna");
  /** Each join meets a member who has already joined, and whose video nobody has requested yet. */
  const joinOne = async (join: (meeting: TestMeeting, other: Member) => Promise<number>) => {
    const meeting = new TestMeeting(stage.service);
    const other = await meeting.enter(stage.browser);
    await other.join();
    // Gives the other's own join a second to settle, so that its work does not fall into the
    // measured one.
    await other.page.waitForTimeout(1000);
    const time = await join(meeting, other);
    await other.page.context().close();
    return time;
  };
  const ours: number[] = [];
  const baseline: number[] = [];
  for (let round = 0; round < 7; round += 1) {
    // The bare join needs the other's uid to request the video, the one through the app just the
    // room to enter.
    baseline.push(await joinOne((meeting, { uid }) => joinWithoutApp(meeting, uid)));
    ours.push(await joinOne((_, { room }) => joinWithApp(page.context(), stage.service.appOrigin, room)));
  }
  report("First picture after a join", { ours: middle(ours), baseline: middle(baseline), unit: "ms", aim: 1.3 });
});
