import { afterEach, expect, test, vi } from "vitest";

afterEach(() => void vi.unstubAllGlobals());

/**
 * What a browser tells of a page. `isAtSamePlace`: the tab's history has the same page before it as before. `closed`: when
 * the former page closed, if it could still tell. This one began to load at 1000.
 */
type Load = [type: string, isMarked: boolean, replaces?: boolean, isAtSamePlace?: boolean, closed?: number];

test.each<[string, boolean, Load]>([
  ["a reload", false, ["reload", true]],
  ["a reload after a crash", false, ["reload", false]],
  ["a restored tab, or the back key", false, ["back_forward", true]],
  ["a page that an iPhone had ended", false, ["navigate", true]],
  ["the app's address, entered over the app on an iPhone", true, ["navigate", true, false, true, 1010]],
  ["the way back from another page, which an iPhone had ended", false, ["navigate", true, false, true, 900]],
  ["a reload in Chromium that first found no network", false, ["navigate", false, true, true]],
  ["the app's address, entered over the app in Chromium", true, ["navigate", true, true, true]],
  ["the app's address, entered over another page", true, ["navigate", false]],
  ["the same without a network at first, or at a wrong address", true, ["navigate", false, true, false]],
])("%s: whether it is a new visit: %s", async (_, isNew, [type, isMarked, replaces, isAtSamePlace, closed = 0]) => {
  vi.stubGlobal("performance", { timeOrigin: 1000, getEntriesByType: () => [{ type }] });
  vi.stubGlobal("history", { state: isMarked ? {} : null });
  const kept = { "main pagesBefore": "first base", "main closed": String(closed) };
  vi.stubGlobal("sessionStorage", { getItem: (key: keyof typeof kept) => kept[key] ?? null });
  vi.stubGlobal("navigation", {
    activation: { navigationType: replaces ? "replace" : "push" },
    currentEntry: { index: 1 },
    entries: () => [{ key: isAtSamePlace ? "base" : "other" }, { key: "this" }],
  });
  vi.resetModules();
  expect((await import("./isNewVisit")).isNewVisit).toBe(isNew);
});
