import { frame } from "./frame";

/** The frame's size as pages use it. A view that reads it redraws when the frame changes. */
export const Screen = {
  statusBarHeight: 20,

  /** A window that is not laid out yet reports 0. */
  get width(): number {
    return frame.width || 360;
  },
  /** Of a meeting: a page may stand beside it. */
  get meetingWidth(): number {
    return frame.rest || 360;
  },
  get height(): number {
    return frame.height || 720;
  },

  get topMargin(): number {
    return frame.top;
  },
  get rightMargin(): number {
    return frame.right;
  },
  get bottomMargin(): number {
    return frame.bottom;
  },
  get leftMargin(): number {
    return frame.left;
  },

  /** Whether a notch reaches into the screen. */
  isBangsPhone: () => frame.top >= 2 * Screen.statusBarHeight,

  /** The size without the covered edges, as if the phone was held upright. */
  getPortraitScreenSize(): { width: number; height: number } {
    const width = Screen.width - frame.left - frame.right;
    const height = Screen.height - frame.top - frame.bottom;
    return { width: Math.min(width, height), height: Math.max(width, height) };
  },
};
