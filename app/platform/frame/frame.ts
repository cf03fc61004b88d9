import { makeAutoObservable } from "mobx";
import { type Place, placeFrame, type Situation, sideOf } from "./placeFrame";

/** The area that the app draws in, in CSS pixels. It may be a column of the window, or turned by 90 degrees. */
class Frame implements Place {
  x = 0;
  y = 0;
  width = 375;
  height = 812;
  column = 375;
  /** The edges that notches and rounded corners cover. */
  top = 0;
  right = 0;
  bottom = 0;
  left = 0;
  turned = false;

  private situation: Situation = {
    width: 375,
    height: 812,
    pushed: 0,
    insets: { top: 0, right: 0, bottom: 0, left: 0 },
    upright: true,
    large: false,
    turn: false,
    wide: false,
    beside: false,
  };

  constructor() {
    makeAutoObservable(this, {}, { name: "Frame", deep: false });
  }

  /** Whether pages lie on their side. A keyboard that leaves an upright device wider than high does not count. */
  get isOnSide(): boolean {
    return this.turned || (!this.situation.upright && this.width > this.height);
  }

  /** Whether the app is shown on a computer or a tablet. */
  get isLarge(): boolean {
    return this.situation.large;
  }

  /** The width of a page that stands beside a meeting, or 0: on a phone it covers the meeting. */
  get side(): number {
    return this.isLarge ? sideOf(this.width, this.isOnSide) : 0;
  }

  /** The width that this page leaves to the meeting. */
  get rest(): number {
    return this.situation.beside ? this.width - this.side : this.width;
  }

  change(changes: Partial<Situation>): void {
    this.situation = { ...this.situation, ...changes };
    Object.assign(this, placeFrame(this.situation));
  }
}

export const frame = new Frame();

/** Where a point of the window, such as a pointer event's `clientX` and `clientY`, lies in the frame. */
export function toFrame(x: number, y: number): { x: number; y: number } {
  return frame.turned ? { x: y - frame.y, y: frame.height - x } : { x: x - frame.x, y: y - frame.y };
}

/** A meeting may fill a desktop's window; other pages stand in a column of a phone's width. */
export function wide(on: boolean): void {
  frame.change({ wide: on });
}
