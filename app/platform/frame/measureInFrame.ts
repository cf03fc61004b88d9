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
 * Libraries ask the elements themselves, and reckon with what the window shows. In a turned frame a long list would take
 * its rows for as high as they are wide, and draw hardly any.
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
