import { startWhenAllowed } from "./startWhenAllowed";

/** In pixels of the view. */
export interface Rect {
  x: number;
  y: number;
  width: number;
  height: number;
}

export interface Picture {
  track: MediaStreamTrack | undefined;
  /** Off means that nothing is to be seen, not even the last frame. */
  on: boolean;
}

export interface Place {
  rect: Rect | "all";
  /** 1 shows the whole picture, every other number fills the place. */
  renderMode: number;
  mirrored?: boolean;
}

/** One picture of a view. Its element is made once and never moves in the document: that would make it blink. */
export class PictureElement {
  private readonly video = document.createElement("video");
  private track: MediaStreamTrack | undefined;
  private awaited: number | undefined;
  private runs = false;
  private drawn = false;
  private placed = false;

  constructor(
    box: HTMLElement,
    private readonly onFirstFrame: (size: { width: number; height: number }) => void = () => {},
  ) {
    Object.assign(this.video, { muted: true, playsInline: true, disablePictureInPicture: true });
    Object.assign(this.video.style, { position: "absolute", visibility: "hidden" });
    box.append(this.video);
  }

  /** `flows` tells whether new frames are to come. A picture that only pauses keeps its last one. */
  show({ track, on }: Picture, flows: boolean): void {
    if (track !== this.track) {
      this.track = track;
      this.runs = false;
      this.drawn = false;
      this.video.srcObject = track ? new MediaStream([track]) : null;
      if (track) startWhenAllowed(() => this.video.play());
    }
    if (!on) this.drawn = false;
    this.awaitFrame(flows && on && track !== undefined);
    this.updateVisibility();
  }

  place(place: Place | undefined): void {
    this.placed = place !== undefined;
    if (place) {
      const { rect, renderMode, mirrored } = place;
      const [left, top, width, height] =
        rect === "all"
          ? ["0", "0", "100%", "100%"]
          : [rect.x, rect.y, rect.width, rect.height].map((side) => `${side}px`);
      const objectFit = renderMode === 1 ? "contain" : "cover";
      Object.assign(this.video.style, { left, top, width, height, objectFit, scale: mirrored ? "-1 1" : "none" });
    }
    this.updateVisibility();
  }

  /** The size of a picture that runs. */
  get playing(): { width: number; height: number } | undefined {
    const { videoWidth: width, videoHeight: height } = this.video;
    return this.runs && this.drawn ? { width, height } : undefined;
  }

  private awaitFrame(runs: boolean): void {
    if (runs === this.runs) return;
    this.runs = runs;
    if (this.awaited !== undefined) this.video.cancelVideoFrameCallback(this.awaited);
    this.awaited = undefined;
    if (!runs) return;
    this.awaited = this.video.requestVideoFrameCallback((_now, size) => {
      this.drawn = true;
      this.updateVisibility();
      this.onFirstFrame(size);
    });
  }

  private updateVisibility(): void {
    this.video.style.visibility = this.placed && this.drawn ? "inherit" : "hidden";
  }
}
