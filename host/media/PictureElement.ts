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
  /** If false, nothing is shown, not even the last frame. */
  on: boolean;
}

export interface Place {
  rect: Rect | "all";
  /** 1 shows the whole picture, any other number fills the place. */
  renderMode: number;
  mirrored?: boolean;
}

export type FirstFrameListener = (uid: string, size: { width: number; height: number }) => void;

/** One video of a view. Its element never moves in the document: that would make it flicker. */
export class PictureElement {
  /** The member whose video it shows. */
  uid: string | undefined;
  private readonly video = document.createElement("video");
  private stream = new MediaStream();
  private track: MediaStreamTrack | undefined;
  private awaited: number | undefined;
  private runs = false;
  private drawn = false;
  private placed = false;

  constructor(
    box: HTMLElement,
    private readonly onFirstFrame: FirstFrameListener,
  ) {
    Object.assign(this.video, { muted: true, playsInline: true, disablePictureInPicture: true });
    Object.assign(this.video.style, { position: "absolute", visibility: "hidden" });
    box.append(this.video);
  }

  /** `flows`: whether new frames are expected. A paused video keeps its last frame. */
  show({ track, on }: Picture, flows: boolean): void {
    if (track !== this.track) {
      // Within the same stream the last frame stays until the next one comes. With two tracks in the stream, or a new
      // stream after a pause, Safari stays black and Firefox freezes.
      if (this.track) this.stream.removeTrack(this.track);
      else this.video.srcObject = this.stream = new MediaStream();
      if (track) this.stream.addTrack(track);
      this.track = track;
      this.awaitFrame(false);
      if (track) startWhenAllowed(() => this.video.play());
    }
    if (!on || !track) this.drawn = false;
    this.awaitFrame(flows && on && track !== undefined);
    this.updateVisibility();
  }

  /** Hides the video until the next requested frame. */
  stop(): void {
    this.drawn = false;
    this.awaitFrame(false);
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

  release(): void {
    this.uid = undefined;
    this.show({ track: undefined, on: false }, false);
  }

  /** Reports again that the video plays, if it does. */
  tellPlaying(): void {
    const { videoWidth: width, videoHeight: height } = this.video;
    if (this.uid !== undefined && this.runs && this.drawn) this.onFirstFrame(this.uid, { width, height });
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
      if (this.uid !== undefined) this.onFirstFrame(this.uid, size);
    });
  }

  private updateVisibility(): void {
    this.video.style.visibility = this.placed && this.drawn ? "inherit" : "hidden";
  }
}
