import type { ViewRequest } from "../../app/platform/channels/Host";
import { isValueMap, type Value, type ValueMap } from "../../protocol/values";
import type { Picture, Rect } from "./PictureElement";
import { RenderView } from "./RenderView";

/**
 * In milliseconds. Calls within this time are applied together: the grid pauses members and resumes them in another
 * cell.
 */
const batchTime = 50;
/** On a page of the grid. The first page shows the members who joined first. */
const places = 4;
/** In milliseconds. A room that opens with a whiteboard shows no videos. */
const longestOpening = 2_000;

interface BoardEvents {
  /** The stream may have been shown or hidden. */
  changed(uid: string): void;
  /** The first frame after a start or a pause has been drawn. */
  played(uid: string, size: { width: number; height: number }): void;
}

/** Knows where each stream is shown, over all views of the app. */
export class VideoBoard {
  private readonly views = new Map<number, RenderView>();
  private readonly pictures = new Map<string, Picture>();
  private readonly paused = new Set<string>();
  private allPaused = false;
  private pausesOfBatch = new Map<string, boolean>();
  private own: { viewId: number; renderMode: number } | undefined;
  private ownPicture: { track: MediaStreamTrack | undefined; mirrored: boolean } = {
    track: undefined,
    mirrored: false,
  };
  private batch: ReturnType<typeof setTimeout> | undefined;
  private opensUntil = 0;

  constructor(private readonly events: BoardEvents) {
    document.addEventListener("visibilitychange", () => this.apply());
  }

  readonly fillView = ({ id, box }: ViewRequest): (() => void) => {
    this.views.set(id, new RenderView(box, this.events.played));
    return () => this.removeView(id);
  };

  removeView(viewId: number): void {
    this.views.get(viewId)?.remove();
    this.views.delete(viewId);
    this.applySoon();
  }

  setLayout(viewId: number, positions: readonly Value[]): void {
    const view = this.views.get(viewId);
    if (view) view.rects = new Map(positions.filter(isValueMap).map((place) => [Number(place.index), readRect(place)]));
    this.applySoon();
  }

  /** A stream is in only one cell at a time, over all views. */
  bind(uid: string, viewId: number, index: number, renderMode: number): void {
    for (const view of this.views.values()) view.release(uid);
    this.views.get(viewId)?.cells.set(index, { uid, renderMode });
    this.applySoon();
  }

  setRenderMode(uid: string, renderMode: number): void {
    const cells = [...this.views.values()].flatMap((view) => [...view.cells.values()]);
    for (const cell of cells) if (cell.uid === uid) cell.renderMode = renderMode;
    this.applySoon();
  }

  /** Within one batch a resume beats a pause. */
  pause(uid: string, paused: boolean): void {
    this.pausesOfBatch.set(uid, paused && this.pausesOfBatch.get(uid) !== false);
    this.applySoon();
  }

  pauseAll(paused: boolean): void {
    this.allPaused = paused;
    this.applySoon();
  }

  bindOwn(own: { viewId: number; renderMode: number } | undefined): void {
    this.own = own;
    this.applySoon();
  }

  setOwnPicture(track: MediaStreamTrack | undefined, mirrored: boolean): void {
    this.ownPicture = { track, mirrored };
    this.applySoon();
  }

  setPicture(uid: string, picture: Picture | undefined): void {
    if (picture) this.pictures.set(uid, picture);
    else this.pictures.delete(uid);
    // Not batched: an "on" within the same batch would hide the "off", and the restart of the video would not be
    // reported.
    if (!picture?.on || !picture.track) for (const view of this.views.values()) view.stop(uid);
    this.applySoon();
  }

  /**
   * A room opens, but its page waits for further answers before it can show anybody. Until then, those whom it will show
   * first count as shown, so that their videos come at once.
   */
  open(): void {
    this.opensUntil = performance.now() + longestOpening;
    setTimeout(() => this.applySoon(), longestOpening);
  }

  isShown(uid: string): boolean {
    if (this.allPaused || this.paused.has(uid) || document.visibilityState === "hidden") return false;
    if (performance.now() < this.opensUntil) return [...this.pictures.keys()].slice(0, places).includes(uid);
    return this.hasPlace(uid);
  }

  /** Reports again which videos play. */
  tellPlaying(): void {
    for (const view of this.views.values()) view.tellPlaying();
  }

  /** Pauses end with the meeting. The views belong to the app. */
  forgetPauses(): void {
    this.paused.clear();
    this.pausesOfBatch.clear();
    this.allPaused = false;
  }

  private hasPlace(uid: string): boolean {
    return [...this.views.values()].some((view) => view.placeOf(uid));
  }

  private applySoon(): void {
    this.batch ??= setTimeout(() => this.apply(), batchTime);
  }

  private apply(): void {
    clearTimeout(this.batch);
    this.batch = undefined;
    for (const [uid, paused] of this.pausesOfBatch) {
      if (paused) this.paused.add(uid);
      else this.paused.delete(uid);
    }
    this.pausesOfBatch.clear();
    if ([...this.pictures.keys()].some((uid) => this.hasPlace(uid))) this.opensUntil = 0;
    for (const [id, view] of this.views) {
      view.draw(this.pictures, (uid) => this.isShown(uid));
      const { track, mirrored } = this.ownPicture;
      if (this.own?.viewId === id) view.drawOwn(track, { rect: "all", renderMode: this.own.renderMode, mirrored });
      else view.drawOwn(undefined);
    }
    for (const uid of this.pictures.keys()) this.events.changed(uid);
  }
}

function readRect({ x, y, width, height }: ValueMap): Rect {
  return { x: Number(x), y: Number(y), width: Number(width), height: Number(height) };
}
