import { action, observable, runInAction, when } from "mobx";
import { frame } from "../../platform/frame/frame";
import { isLandscapeWanted } from "../../platform/frame/orientation";
import { Screen } from "../../platform/frame/Screen";

/** Drawings are sent in board units, which are the same for all members. */
export const boardWidth = 8192;
export const boardHeight = 4608;

export interface Size {
  readonly width: number;
  readonly height: number;
}

export const isSameSize = (one: Size, other: Size) => one.width === other.width && one.height === other.height;

export interface Point {
  readonly x: number;
  readonly y: number;
}

/** The height of the frame before the keyboard opened. */
const kept = observable.box<{ readonly height: number } | undefined>(undefined, { deep: false });
const frameHeight = () => Math.max(Screen.height, kept.get()?.height ?? 0);

const keyboardClosesWithin = 1000;

/**
 * Keeps the board's height while the user writes, until the returned function is called: above a phone's keyboard, the
 * board would be too small to read.
 */
export function keepHeight(): () => void {
  const frame = { height: frameHeight() };
  runInAction(() => kept.set(frame));
  const end = action(() => {
    if (kept.get() === frame) kept.set(undefined);
  });
  return () => void when(() => Screen.height >= frame.height, { timeout: keyboardClosesWithin }).then(end, end);
}

const widthIn = (space: number) => Math.min(space, (frameHeight() * 16) / 9);

/**
 * The board's place on the screen, in CSS pixels: as high as the frame, centred, and at most 16 : 9 wide. In a narrower
 * frame it is stretched, but it stays 16 : 9 in an upright one: on a tablet, or while the user of a phone types. A page
 * beside the meeting makes the board smaller, and does not change its proportions.
 */
export const WBUtil = {
  get paintWidth(): number {
    return widthIn(Screen.meetingWidth);
  },
  get paintHeight(): number {
    const isUpright = !frame.isOnSide && isLandscapeWanted();
    const height = isUpright ? (Screen.width * 9) / 16 : frameHeight();
    return (height * WBUtil.paintWidth) / widthIn(Screen.width);
  },
  get paintLeftMargin(): number {
    return (Screen.meetingWidth - WBUtil.paintWidth) / 2;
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
