import { makeAutoObservable } from "mobx";
import type { Area } from "../../platform/images/storeImage";

const largestZoom = 2;

/** A point in the frame, relative to its centre, in fractions of its side: 0.5 is at the edge. */
interface FramePoint {
  x: number;
  y: number;
}

/** The square part of a photo that the frame shows. The photo always fills the frame. */
export class PhotoFrame {
  /** At 1, the photo is as small as it can be and still fill the frame. */
  zoom = 1;
  /** The point of the photo at the frame's centre, in fractions of the photo's width and height. */
  private middle = { x: 0.5, y: 0.5 };

  constructor(
    private readonly width: number,
    private readonly height: number,
  ) {
    makeAutoObservable(this, {}, { name: "PhotoFrame", deep: false });
  }

  /** The part of the photo that the frame shows. */
  get area(): Area {
    const { x, y } = this.middle;
    const { width, height } = this.shown;
    return { left: x - width / 2, top: y - height / 2, right: x + width / 2, bottom: y + height / 2 };
  }

  /** Moves the photo with the finger. */
  moveBy({ x, y }: FramePoint): void {
    const { width, height } = this.shown;
    this.place(this.middle.x - x * width, this.middle.y - y * height);
  }

  /** Zooms around the point `at`, which stays in place. */
  zoomBy(factor: number, at: FramePoint = { x: 0, y: 0 }): void {
    const before = this.shown;
    this.zoom = Math.min(largestZoom, Math.max(1, this.zoom * factor));
    const { width, height } = this.shown;
    this.place(this.middle.x + at.x * (before.width - width), this.middle.y + at.y * (before.height - height));
  }

  /** The visible fractions of the photo's width and height. */
  private get shown(): { width: number; height: number } {
    const side = Math.min(this.width, this.height) / this.zoom;
    return { width: side / this.width, height: side / this.height };
  }

  private place(x: number, y: number): void {
    const { width, height } = this.shown;
    this.middle = { x: within(x, width / 2), y: within(y, height / 2) };
  }
}

function within(place: number, margin: number): number {
  return Math.min(1 - margin, Math.max(margin, place));
}
