import { afterEach, expect, test, vi } from "vitest";

afterEach(() => void vi.unstubAllGlobals());

/** What a browser tells of a page that began to load at 1000. */
interface Load {
  type: string;
  isMarked?: boolean;
  replaces?: boolean;
  /** The app's page before it in the tab's history, now and at the last visit. Without one, that history's length. */
  places?: [now: string | number, last: string | number];
  /** When the former page closed, if it could still tell. */
  closed?: number;
  referrer?: string;
  /** Whether the former page had the mark, if it was a new visit and the app could not start there. */
  begun?: "marked" | "unmarked";
}

const type = "navigate";
const href = "https://meet.example/";

test.each<[string, boolean, Load]>([
  ["a reload", false, { type: "reload", isMarked: true }],
  ["a reload after a crash", false, { type: "reload" }],
  ["a restored tab, or the back key", false, { type: "back_forward", isMarked: true }],
  ["a page that an iPhone had ended", false, { type, isMarked: true }],
  ["the same, on the way back from another page", false, { type, isMarked: true, closed: 900 }],
  ["the app's address, entered over the app on an iPhone", true, { type, isMarked: true, closed: 1010 }],
  ["a reload in Chromium that first found no network", false, { type, replaces: true, places: ["base", "base"] }],
  ["the same before the first tap", false, { type, replaces: true, places: [2, 2] }],
  ["the app's address, entered over the app in Chromium", true, { type, isMarked: true, replaces: true }],
  ['"Try again" there, after a reload', false, { type, isMarked: true, replaces: true, referrer: href }],
  ['"Try again" there, on a page opened anew', true, { type, replaces: true, referrer: href, places: [4, 2] }],
  ['"Try again" on an iPhone, after a reload', false, { type, isMarked: true, referrer: href, closed: 1010 }],
  ["the same after the app's address was entered", true, { type, isMarked: true, referrer: href, begun: "marked" }],
  ["a reload after the same", true, { type: "reload", isMarked: true, begun: "marked" }],
  ["the same without a network at first", true, { type, replaces: true, begun: "marked" }],
  [
    "the way back from such a page to the last guest",
    false,
    { type: "back_forward", isMarked: true, begun: "unmarked" },
  ],
  ["the app's address, entered over another page", true, { type }],
  ["the same without a network at first", true, { type, replaces: true, places: [4, 2] }],
  ["the same at a wrong address", true, { type, replaces: true, places: ["top", "base"] }],
])("%s: whether it is a new visit: %s", async (_, isNew, load) => {
  const { type, isMarked, replaces, places, closed = "", referrer = "", begun = "" } = load;
  const [now, last] = places ?? ["base", "base"];
  vi.stubGlobal("location", { href });
  vi.stubGlobal("document", { referrer, addEventListener() {} });
  vi.stubGlobal("performance", { timeOrigin: 1000, getEntriesByType: () => [{ type }] });
  vi.stubGlobal("history", { state: isMarked ? {} : null, length: now });
  const kept = { "main place": String(last), "main closed": String(closed), "main newVisit": begun };
  vi.stubGlobal("sessionStorage", { getItem: (key: keyof typeof kept) => kept[key] ?? null });
  const before = typeof now === "string" ? [{ key: now }] : [];
  vi.stubGlobal("navigation", {
    activation: { navigationType: replaces ? "replace" : "push" },
    currentEntry: { index: before.length },
    entries: () => [...before, { key: "this" }],
  });
  vi.resetModules();
  expect((await import("./isNewVisit")).isNewVisit).toBe(isNew);
});
