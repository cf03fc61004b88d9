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

/**
 * Where the board lies on the screen, in CSS pixels: as high as the frame, in its middle, and no wider than 16 : 9. In a
 * narrower frame it is stretched, but not while a phone stands upright only for its keyboard.
 */
export const WBUtil = {
  get paintWidth(): number {
    return Math.min(Screen.width, (Screen.height * 16) / 9);
  },
  get paintHeight(): number {
    const isUpright = Screen.height > Screen.width && isLandscapeWanted();
    return isUpright ? (Screen.width * 9) / 16 : Screen.height;
  },
  get paintLeftMargin(): number {
    return (Screen.width - WBUtil.paintWidth) / 2;
  },
  get paintTopMargin(): number {
    return (Screen.height - WBUtil.paintHeight) / 2;
  },
  get area(): Size {
    return { width: WBUtil.paintWidth, height: WBUtil.paintHeight };
  },

  toBoard: ({ x, y }: Point, area: Size): Point => ({
    x: (x / area.width) * boardWidth,
    y: (y / area.height) * boardHeight,
  }),
};
