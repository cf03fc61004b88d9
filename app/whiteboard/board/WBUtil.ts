import { action, observable, runInAction, when } from "mobx";
import { isLandscapeWanted } from "../../platform/frame/orientation";
import { Screen } from "../../platform/frame/Screen";

/** Drawings travel in the units of one board, which is as large for everybody. */
export const boardWidth = 8192;
export const boardHeight = 4608;

export interface Size {
  readonly width: number;
  readonly height: number;
}

export interface Point {
  readonly x: number;
  readonly y: number;
}

/** The frame as it was when somebody began to write. */
const kept = observable.box<{ readonly height: number } | undefined>(undefined, { deep: false });
const frameHeight = () => Math.max(Screen.height, kept.get()?.height ?? 0);

const keyboardClosesWithin = 1000;

/**
 * For whoever lets people write on the board, until the answer is called: what a phone's keyboard leaves of the frame is
 * too low for a board that can be read.
 */
export function keepHeight(): () => void {
  const frame = { height: frameHeight() };
  runInAction(() => kept.set(frame));
  const end = action(() => {
    if (kept.get() === frame) kept.set(undefined);
  });
  return () => void when(() => Screen.height >= frame.height, { timeout: keyboardClosesWithin }).then(end, end);
}

/**
 * Where the board lies on the screen, in CSS pixels: as high as the frame, in its middle, and no wider than 16 : 9. In a
 * narrower frame it is stretched, but not while a phone stands upright only for its keyboard.
 */
export const WBUtil = {
  get paintWidth(): number {
    return Math.min(Screen.width, (frameHeight() * 16) / 9);
  },
  get paintHeight(): number {
    const isUpright = Screen.height > Screen.width && isLandscapeWanted();
    return isUpright ? (Screen.width * 9) / 16 : frameHeight();
  },
  get paintLeftMargin(): number {
    return (Screen.width - WBUtil.paintWidth) / 2;
  },
  get paintTopMargin(): number {
    return (frameHeight() - WBUtil.paintHeight) / 2;
  },
  get area(): Size {
    return { width: WBUtil.paintWidth, height: WBUtil.paintHeight };
  },

  toBoard: ({ x, y }: Point, area: Size): Point => ({
    x: (x / area.width) * boardWidth,
    y: (y / area.height) * boardHeight,
  }),
};
