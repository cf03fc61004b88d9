import { beforeEach, expect, test } from "vitest";
import { BoardActs } from "./BoardActs";
import type { Paint } from "./Paint";

let acts: BoardActs;
beforeEach(() => {
  acts = new BoardActs("7");
});

const stroke = (paintId: number, uid = "7"): Paint => ({
  uid,
  pageId: 1,
  paintId,
  timeStamp: paintId * 10,
  content: { svg: "", matrix: [] },
});
const removal = (paintId: number, removes: Partial<Paint>): Paint => ({
  ...stroke(paintId),
  content: { removes: { uid: "7", pageId: 1, paintId: 0, timeStamp: 0, ...removes } },
});

const shown = () => acts.drawings(1).map(({ paintId }) => paintId);
const undoable = () => acts.undoList(1).map(({ paintId }) => paintId);

/** The notifies in the order in which they arrive, each with its number, and what the board shows then. */
const stories: [string, (() => void)[], number[]][] = [
  ["an undo that arrives before its drawing", [() => acts.undo(stroke(1), 2), () => acts.paint(stroke(1), 1)], []],
  [
    "a drawing that was redone",
    [() => acts.paint(stroke(1), 1), () => acts.undo(stroke(1), 2), () => acts.redo(stroke(1), 3)],
    [1],
  ],
  [
    "a clear that arrives before an earlier drawing",
    [() => acts.clear(1, 2), () => acts.paint(stroke(1), 1), () => acts.paint(stroke(2), 3)],
    [2],
  ],
  ["a clear of another page", [() => acts.paint(stroke(1), 1), () => acts.clear(2, 2)], [1]],
  [
    "a removal that arrives before its drawing",
    [() => acts.paint(removal(2, { paintId: 1 }), 2), () => acts.paint(stroke(1), 1)],
    [],
  ],
  [
    "a removal that was undone",
    [() => acts.paint(stroke(1), 1), () => acts.paint(removal(2, { paintId: 1 }), 2), () => acts.undo(stroke(2), 3)],
    [1],
  ],
  [
    "a removal with an unknown paint id: the time stamp counts",
    [
      () => acts.paint(stroke(1), 1),
      () => acts.paint(stroke(3), 2),
      () => acts.paint(removal(4, { paintId: 9, timeStamp: 10 }), 3),
    ],
    [3],
  ],
  [
    "a removal whose time stamp is that of another drawing: the paint id counts",
    [
      () => acts.paint(stroke(1), 1),
      () => acts.paint(stroke(3), 2),
      () => acts.paint(removal(4, { paintId: 3, timeStamp: 10 }), 3),
    ],
    [1],
  ],
];

test.each(stories)("%s", (_, told, expected) => {
  for (const tell of told) tell();
  expect(shown()).toEqual(expected);
});

test("a drawing that the user has just undone does not come back when its notify arrives", () => {
  acts.wish(stroke(1), "do");
  acts.wish(stroke(2), "do");
  acts.wish(stroke(1), "undo");
  acts.paint(stroke(1), 1);
  expect([shown(), undoable()]).toEqual([[2], [2]]);
  acts.undo(stroke(1), 2);
  expect(shown()).toEqual([2]);
});

test("an act that the service refuses leaves no trace", () => {
  acts.paint(stroke(1), 1);
  acts.wish(stroke(1), "undo");
  acts.wish(stroke(2), "do");
  acts.forgetWish(stroke(2), "do");
  acts.forgetWish(stroke(1), "undo");
  expect([shown(), undoable()]).toEqual([[1], [1]]);
});

test("a removal can be undone, and new paint ids are higher than those from before a restart", () => {
  acts.paint(stroke(41), 1);
  acts.paint(stroke(50, "8"), 2);
  const paintId = acts.nextPaintId();
  acts.wish(removal(paintId, { paintId: 41 }), "do");
  expect([paintId, shown(), undoable()]).toEqual([42, [50], [41, 42]]);
});
