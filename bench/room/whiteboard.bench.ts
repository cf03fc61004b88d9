/*
 * Measures the whiteboard in a real page: moving the pencil, painting received strokes and joining
 * a board with many drawings. The moves and the joining are measured by the thread's busy time,
 * read before and after the work, so idle waiting doesn't count. Painting is timed by the page's
 * own `paint`, which returns both of its times. Each test opens its own meeting through `open`, so
 * drawings of one test don't burden another.
 */
import type { Page } from "playwright-core";
import { beforeAll, test, vi } from "vitest";
import { newPerson } from "../../e2e/support/browser";
import { TestMeeting } from "../../e2e/support/meeting";
import { setStage } from "../../e2e/support/stage";
import { Limit } from "../../service/proofs/Limit";
import { middle, report } from "../measure";
import { threadTime } from "../support/threadTime";

const stage = setStage();

// One page draws here what a whole class draws: the service would let it wait for minutes.
beforeAll(() => {
  // Replaced on the prototype, so it holds for every `Limit` in this process that doesn't override
  // `wait`.
  vi.spyOn(Limit.prototype, "wait").mockReturnValue(0);
});

async function open(meeting: TestMeeting): Promise<Page> {
  const page = await newPerson(stage.browser, `${stage.service.appOrigin}/e2e/pages/whiteboard.html`);
  await page.waitForFunction(() => window.whiteboard);
  const { uid, token, room } = meeting.invite();
  await page.evaluate(([uid, token, room]) => window.whiteboard.enter(uid, token, room), [uid, token, room] as const);
  // Entering may resolve while the board is still loading. Without this wait, the rest of the
  // loading would fall into the first measurement.
  await page.getByRole("status", { name: "Loading" }).waitFor({ state: "detached" });
  return page;
}

/** The time for one move of a drawing finger. */
async function timeOfMove(page: Page): Promise<number> {
  const busy = await threadTime(page, "TaskDuration");
  const session = await page.context().newCDPSession(page);
  const touch = (type: "touchStart" | "touchMove" | "touchEnd", ...touchPoints: { x: number; y: number }[]) =>
    session.send("Input.dispatchTouchEvent", { type, touchPoints });
  const moves = 100;
  const times: number[] = [];
  for (let round = 0; round < 7; round += 1) {
    await touch("touchStart", { x: 100, y: 200 });
    // The clock is read after the finger is down and again before it is lifted, so only the moves
    // count. One round is a single stroke of 100 moves.
    const begin = await busy();
    for (let step = 1; step <= moves; step += 1)
      await touch("touchMove", { x: 100 + (step % 7) * 10, y: 200 + step * 2 });
    times.push(((await busy()) - begin) / moves);
    await touch("touchEnd");
  }
  return middle(times);
}

test("a move of the pencil on a full page, against an empty one", async () => {
  const page = await open(new TestMeeting(stage.service));
  // The empty page has to be measured first, because the same page is filled afterwards.
  const baseline = await timeOfMove(page);
  await page.evaluate(() => window.whiteboard.fill(500, [1]));
  report("Move of the pencil over 500 drawings", { ours: await timeOfMove(page), baseline, unit: "ms", aim: 1.2 });
});

test("a page of 500 received strokes, against the same paths on a bare canvas", async () => {
  const page = await open(new TestMeeting(stage.service));
  const rounds: { ours: number; bare: number }[] = [];
  for (let round = 0; round < 9; round += 1) rounds.push(await page.evaluate(() => window.whiteboard.paint(500)));
  // The two middles are taken separately and may come from different rounds.
  const [ours, baseline] = [middle(rounds.map(({ ours }) => ours)), middle(rounds.map(({ bare }) => bare))];
  report("Page of 500 received strokes", { ours, baseline, unit: "ms", aim: 1.5 });
});

test("joining a board of 2,000 drawings, against its bare catch-up", async () => {
  const meeting = new TestMeeting(stage.service);
  const host = await open(meeting);
  // None on the page that is shown: painting is measured above.
  await host.evaluate(() => window.whiteboard.fill(2000, [2, 3, 4, 5]));
  // This second member enters only after the host has filled the board, and its page is the one
  // that is measured.
  const page = await open(meeting);
  const busy = await threadTime(page, "TaskDuration");
  const timeOf = async (work: "join" | "catchUp") => {
    const times: number[] = [];
    for (let round = 0; round < 7; round += 1) {
      const begin = await busy();
      await page.evaluate((work) => window.whiteboard[work](), work);
      times.push((await busy()) - begin);
    }
    return middle(times);
  };
  // The two run one after the other, never at once: both read the busy time of the same page, and
  // each would count the other's work.
  const [baseline, ours] = [await timeOf("catchUp"), await timeOf("join")];
  // The catch-up does not read the drawings, which takes about as long.
  report("Joining a board of 2,000 drawings", { ours, baseline, unit: "ms", aim: 2.5 });
});
