import { observable, runInAction } from "mobx";
import { frame } from "./frame";
import { fullScreen } from "./fullScreen";

const wish = observable.box<"landscape" | "portrait">("portrait");

/** The frame is turned, because the screen does not turn. */
let isFrameOnItsSide = false;
/** One entry for each `standUpright` that has not ended. */
const typing = new Set<object>();

/** Whether the app lies on its side because a page has asked for it, and not because of how the phone is held. */
export const isLandscapeWanted = () => wish.get() === "landscape";

/**
 * Puts the app on its side: with the screen if the browser lets it turn, else by turning the frame. Never fails, and
 * leaves a large screen as it is held.
 */
export function landscape(): void {
  if (isLandscapeWanted()) return;
  runInAction(() => wish.set("landscape"));
  if (frame.isLarge) {
    // Only turns the frame if the device is folded to a phone.
    turnFrame();
    return;
  }
  document.addEventListener("fullscreenchange", followScreen);
  lockScreen().catch(turnFrame);
}

export function portrait(): void {
  if (!isLandscapeWanted()) return;
  runInAction(() => wish.set("portrait"));
  document.removeEventListener("fullscreenchange", followScreen);
  isFrameOnItsSide = false;
  placeFrame();
  screen.orientation?.unlock?.();
  fullScreen("landscape", false).catch(() => {});
}

async function lockScreen(): Promise<void> {
  await fullScreen("landscape", true);
  // Not in the types: some browsers lack it.
  await (screen.orientation as ScreenOrientation & { lock(to: "landscape"): Promise<void> }).lock("landscape");
}

/** A gesture that leaves full screen ends the lock, too. */
function followScreen(): void {
  if (!document.fullscreenElement) turnFrame();
}

function turnFrame(): void {
  isFrameOnItsSide = isLandscapeWanted();
  placeFrame();
}

function placeFrame(): void {
  frame.change({ turn: isFrameOnItsSide && typing.size === 0 });
}

/**
 * Keeps the frame upright while the user types, until the returned function is called. Where the screen does not turn,
 * the keyboard opens upright, and the frame must match it.
 */
export function standUpright(): () => void {
  const typist = {};
  typing.add(typist);
  placeFrame();
  return () => {
    typing.delete(typist);
    placeFrame();
  };
}
