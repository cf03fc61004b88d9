import { autorun } from "mobx";
import { frame, toFrame } from "./frame";

const measureInWindow = globalThis.Element?.prototype.getBoundingClientRect;

/** Where an element stands in the frame. */
export function placeInFrame(element: Element): DOMRect {
  const { left, right, top, width, height } = measureInWindow.call(element);
  const { x, y } = toFrame(frame.turned ? right : left, top);
  return frame.turned ? new DOMRect(x, y, height, width) : new DOMRect(x, y, width, height);
}

/**
 * Libraries measure elements in the window. In a turned frame they would take a row's width for its height, and a long
 * list would draw too few rows.
 */
export function measureInFrame(): void {
  autorun(() => {
    Element.prototype.getBoundingClientRect = frame.turned
      ? function (this: Element) {
          return placeInFrame(this);
        }
      : measureInWindow;
  });
}
