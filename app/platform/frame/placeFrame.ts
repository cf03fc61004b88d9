export interface Insets {
  top: number;
  right: number;
  bottom: number;
  left: number;
}

/** What the browser reports about its window, and what the pages ask for. */
export interface Situation {
  width: number;
  height: number;
  /** How far an open keyboard has pushed the window's content up. */
  pushed: number;
  /** What notches and rounded corners cover. */
  insets: Insets;
  /** How the device is held. A keyboard may make an upright window wider than high. */
  upright: boolean;
  /** A computer or a tablet. */
  large: boolean;
  /** Pages ask for landscape, and the screen itself does not turn. */
  turn: boolean;
  /** The page wants the whole window, also on a desktop. */
  wide: boolean;
  /** Another page stands beside it. */
  beside: boolean;
}

export interface Place extends Insets {
  /** Where the frame begins in the window. */
  x: number;
  y: number;
  width: number;
  height: number;
  /** How wide pages and sheets are: a column of a phone's width where a meeting fills a desktop's window. */
  column: number;
  turned: boolean;
}

const columnWidth = 430;
const widestPhone = 600;

/** Where the app stands in the window, and how large it is. */
export function placeFrame({ width, height, pushed, insets, upright, large, turn, wide }: Situation): Place {
  const column = large && width > widestPhone ? columnWidth : width;
  if (column < width && !wide) {
    const x = Math.round((width - column) / 2);
    return { x, y: pushed, width: column, height, column, ...insets, right: 0, left: 0, turned: false };
  }
  // Nobody turns a desktop's screen on its side, and a tablet shows everything upright, too.
  if (!turn || !upright || large) return { x: 0, y: pushed, width, height, column, ...insets, turned: false };
  // A quarter turn to the right: the frame's top lies at the window's right edge.
  const { top, right, bottom, left } = insets;
  return {
    x: 0,
    y: pushed,
    width: height,
    height: width,
    column: height,
    top: right,
    right: bottom,
    bottom: left,
    left: top,
    turned: true,
  };
}

/** Of a meeting beside a page: as on a small phone. In landscape its bar has more buttons. */
const narrowestMeeting = { upright: 360, landscape: 580 };
const narrowestSide = 320;
const widestSide = 375;

/** How wide a page beside a meeting is; 0 if they have no room beside each other. */
export function sideOf(width: number, isOnSide: boolean): number {
  const room = width - narrowestMeeting[isOnSide ? "landscape" : "upright"];
  return room < narrowestSide ? 0 : Math.min(room, widestSide);
}
