import { TabText } from "./storage/TabText";

/** Where the last page of the app in this tab was when it was last hidden. */
const formerPlace = new TabText("place");

/** When the last page of the app in this tab was left or closed. A page that the phone ends cannot tell. */
const closed = new TabText("closed");

/** The back key marks the app's pages in the tab's history. */
const page = (globalThis.history?.state ?? null) === null ? "unmarked" : "marked";

/** Set from a new visit on until the app has forgotten the last guest. If it cannot start, the next load is one, too. */
const begun = new TabText("newVisit");

/** From a page that did not load, somebody has gone back to the last guest's page: he is that guest. */
const isWayBack = begun.text === "unmarked" && page === "marked";

/** Whether somebody has opened the app anew in this tab. He may be another person than the last user. */
export const isNewVisit = isOpenedAnew() || (begun.text !== "" && !isWayBack);
begun.text = isNewVisit ? page : "";

/** Called when the app has forgotten the last guest. */
export function endNewVisit(): void {
  begun.text = "";
}

globalThis.window?.addEventListener("pagehide", () => {
  closed.text = String(Date.now());
});

// Phones may end a hidden page without a further event.
globalThis.document?.addEventListener("visibilitychange", () => {
  if (document.visibilityState === "hidden") formerPlace.text = placeInTab();
});

function isOpenedAnew(): boolean {
  const [load] = performance.getEntriesByType("navigation") as PerformanceNavigationTiming[];
  // The others are "reload", and "back_forward" for the back key and for a page that the phone had ended.
  if (load?.type !== "navigate") return false;
  // "Try again", where the scripts did not arrive. Only this link leads from a page to itself.
  const isTriedAgain = document.referrer === location.href;
  const isMarked = page === "marked";
  // In Safari, the mark also stays when somebody enters the app's address over the app, and a page that the phone had
  // ended counts as "navigate", too. Only in the first case does the former page close while this one already loads.
  const hasReplacedApp = !isTriedAgain && Number(closed.text) >= performance.timeOrigin;
  if (globalThis.navigation?.activation?.navigationType !== "replace") return !isMarked || hasReplacedApp;
  // In Chromium, the mark also stays when somebody enters the app's address over the app.
  if (isMarked && !isTriedAgain) return true;
  // A reload has found no network: the browser's message took the app's place, and now the app takes it back.
  return formerPlace.text !== placeInTab();
}

/** The app's page before this one in the tab's history. The browser tells no others: then the length of that history. */
function placeInTab(): string {
  const { navigation } = globalThis;
  return navigation?.entries()[(navigation.currentEntry?.index ?? 0) - 1]?.key ?? String(history.length);
}
