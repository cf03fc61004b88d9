import { type FirstFrameListener, type Picture, PictureElement, type Place, type Rect } from "./PictureElement";

interface Cell {
  uid: string;
  renderMode: number;
}

/** A black area of the app with up to four cells, one for each stream. */
export class RenderView {
  /** By cell number. A cell without a rectangle is hidden and keeps its stream. */
  rects: ReadonlyMap<number, Rect> = new Map();
  readonly cells = new Map<number, Cell>();
  private readonly elements: PictureElement[] = [];
  private own: PictureElement | undefined;
  private readonly surface = document.createElement("div");

  constructor(
    box: HTMLElement,
    private readonly onFirstFrame: FirstFrameListener,
  ) {
    const fill = { position: "relative", width: "100%", height: "100%" };
    Object.assign(this.surface.style, { ...fill, overflow: "hidden", background: "black" });
    // Touches go to what the app draws around and above.
    box.style.pointerEvents = "none";
    box.append(this.surface);
  }

  remove(): void {
    for (const element of this.elements) element.release();
    this.own?.release();
    this.surface.remove();
  }

  /** Where the stream is shown, if it is. */
  placeOf(uid: string): Place | undefined {
    for (const [index, cell] of this.cells) {
      const rect = this.rects.get(index);
      if (cell.uid === uid && rect && rect.width > 0 && rect.height > 0) return { rect, renderMode: cell.renderMode };
    }
    return undefined;
  }

  release(uid: string): void {
    for (const [index, cell] of this.cells) if (cell.uid === uid) this.cells.delete(index);
  }

  /** An element belongs to a stream, not to a cell: a video that changes cells keeps playing. */
  draw(pictures: ReadonlyMap<string, Picture>, flows: (uid: string) => boolean): void {
    const uids = new Set([...this.cells.values()].map(({ uid }) => uid));
    for (const element of this.elements) {
      if (element.uid !== undefined && !(uids.has(element.uid) && pictures.has(element.uid))) element.release();
    }
    for (const uid of uids) {
      const picture = pictures.get(uid);
      if (!picture) continue;
      const element = this.elementOf(uid) ?? this.freeElement();
      element.uid = uid;
      element.show(picture, flows(uid));
      element.place(this.placeOf(uid));
    }
  }

  /** Hides this stream until its next frame. */
  stop(uid: string): void {
    this.elementOf(uid)?.stop();
  }

  tellPlaying(): void {
    for (const element of this.elements) element.tellPlaying();
  }

  drawOwn(track: MediaStreamTrack | undefined, place?: Place): void {
    if (track) this.own ??= new PictureElement(this.surface, () => {});
    this.own?.show({ track, on: track !== undefined }, true);
    this.own?.place(place);
  }

  private elementOf(uid: string | undefined): PictureElement | undefined {
    return this.elements.find((element) => element.uid === uid);
  }

  private freeElement(): PictureElement {
    let element = this.elementOf(undefined);
    if (!element) {
      element = new PictureElement(this.surface, this.onFirstFrame);
      this.elements.push(element);
    }
    return element;
  }
}
