import { expect, test, vi } from "vitest";
import { TabController } from "./TabController";

const shares = (tabs: TabController) => [0, 1, 2].map((tab) => Math.round(tabs.shareOf(tab) * 100) / 100);

test("half a drag makes two tabs half chosen", () => {
  const tabs = new TabController();
  tabs.follow(0.4);
  expect([tabs.index, shares(tabs)]).toEqual([0, [0.6, 0.4, 0]]);
  tabs.follow(0.5);
  expect([tabs.index, shares(tabs)]).toEqual([1, [0.5, 0.5, 0]]);
});

test("a tap two tabs away changes those two alone, and the tab is chosen at once", () => {
  const tabs = new TabController();
  const movePages = vi.fn();
  tabs.moveWith(movePages);
  tabs.animateTo(2);
  expect([tabs.index, movePages.mock.calls]).toEqual([2, [[2]]]);
  tabs.follow(1);
  expect([tabs.index, shares(tabs)]).toEqual([2, [0.5, 0, 0.5]]);
  tabs.follow(2);
  expect(shares(tabs)).toEqual([0, 0, 1]);
});

test("after a finger stops the moving pages, their position decides which tab is chosen", () => {
  const tabs = new TabController();
  tabs.moveWith(() => {});
  tabs.animateTo(2);
  tabs.follow(0.9);
  tabs.release();
  tabs.follow(0.8);
  expect([tabs.index, shares(tabs)]).toEqual([1, [0.2, 0.8, 0]]);
});
