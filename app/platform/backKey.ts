type BackHandler = () => Promise<"stay" | "leave">;

/**
 * The app has two history entries, "base" and "top", and stays on "top". The back key leads to "base"; the app goes
 * forward again at once and asks its handler. It never adds a third entry, because browsers skip those that were added
 * without a tap.
 */
interface Entry {
  backKey: "base" | "top";
  /** The tab's history has nothing before the app. */
  first: boolean;
}

let handler: BackHandler | undefined;
let isEnding = false;

/** Decides what the back key does. The last handler wins. */
export function onBackKey(newHandler: BackHandler): void {
  if (!handler) guard();
  handler = newHandler;
}

/** Replaces the app with an empty page. That also closes its connections and devices. */
export function exitApp(): void {
  isEnding = true;
  if (here()?.backKey === "top") history.back();
}

function here(): Entry | undefined {
  return history.state?.backKey ? history.state : undefined;
}

function guard(): void {
  if (!here()) history.replaceState({ backKey: "base", first: history.length === 1 } satisfies Entry, "");
  const addTop = () => {
    const entry = here();
    if (entry?.backKey === "base") history.pushState({ ...entry, backKey: "top" } satisfies Entry, "");
  };
  window.addEventListener("click", addTop, { capture: true });
  window.addEventListener("keydown", addTop, { capture: true });
  window.addEventListener("popstate", async () => {
    const entry = here();
    const isBack = entry?.backKey === "base";
    if (isEnding) {
      // Only the first entry is replaced: from the second, the back key would lead to the app again.
      if (isBack) location.replace("about:blank");
      else history.back();
      return;
    }
    if (!isBack) return;
    // Firefox takes one step at a time, and drops the next if it comes too soon.
    const isForward = new Promise((resolve) => window.addEventListener("popstate", resolve, { once: true }));
    history.go(1);
    if ((await handler?.()) === "stay") return;
    await isForward;
    if (entry.first) exitApp();
    else history.go(-2);
  });
}
