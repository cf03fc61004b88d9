import { createAtom, makeAutoObservable } from "mobx";
import { type Drawing, isRemoval, type Paint, type PaintName, type Removal } from "./Paint";

interface Act {
  readonly name: PaintName;
  /** Undefined until the paint itself arrives: its undo may come first. */
  paint?: Paint;
  /** The number of the notify that brought the paint. */
  painted: number;
  /** The highest number of a notify about this act. `isDone` is what that notify says. */
  told: number;
  isDone: boolean;
  /** What the user has just done. It counts until its notify comes. */
  wish?: "do" | "undo";
}

const nameOf = ({ uid, pageId, paintId }: PaintName) => `${uid} ${pageId} ${paintId}`;

const momentOf = ({ uid, pageId, timeStamp }: Removal["removes"]) => `${uid} ${pageId} ${timeStamp}`;

/** By time stamp, then by member and paint id, so that the order is the same on every board. */
const byTime = (a: Paint, b: Paint) =>
  a.timeStamp - b.timeStamp ||
  a.uid.length - b.uid.length ||
  (a.uid < b.uid ? -1 : Number(a.uid > b.uid)) ||
  a.paintId - b.paintId;

/**
 * All acts on a session's board. What the board shows is computed from them, so boards that got the same notifies are
 * equal, even if these came in another order or twice.
 */
export class BoardActs {
  private readonly acts = new Map<string, Act>();
  /** For each page, the number of the newest notify that cleared it. */
  private readonly cleared = new Map<number, number>();
  private readonly changes = createAtom("BoardActs");
  private lastPaintId = 0;

  constructor(readonly ownUid: string) {
    makeAutoObservable(this, {}, { name: "BoardActs", deep: false });
  }

  /** `sequence` is the number of the notify in the session. */
  paint(paint: Paint, sequence: number): void {
    const act = this.actOf(paint);
    // The user's own paint stays the same object when its notify comes, so that it is not drawn again.
    if (!act.paint || (act.painted > 0 && sequence >= act.painted)) act.paint = paint;
    act.painted = Math.max(act.painted, sequence);
    this.tell(act, "do", sequence);
  }

  undo(name: PaintName, sequence: number): void {
    this.tell(this.actOf(name), "undo", sequence);
  }

  redo(name: PaintName, sequence: number): void {
    this.tell(this.actOf(name), "do", sequence);
  }

  clear(pageId: number, sequence: number): void {
    this.cleared.set(pageId, Math.max(sequence, this.cleared.get(pageId) ?? 0));
    this.changes.reportChanged();
  }

  /** Shows the user's own act at once, before the service confirms it. */
  wish(paint: Paint, wish: "do" | "undo"): void {
    const act = this.actOf(paint);
    act.paint ??= paint;
    act.wish = wish;
    this.changes.reportChanged();
  }

  /** The service has refused the act, so that only the notifies count. */
  forgetWish(name: PaintName, wish: "do" | "undo"): void {
    const act = this.actOf(name);
    if (act.wish === wish || act.painted === 0) delete act.wish;
    this.changes.reportChanged();
  }

  /** Never returns an id twice, nor one from before a restart of the app. */
  nextPaintId(): number {
    this.lastPaintId += 1;
    return this.lastPaintId;
  }

  /** Ids up to this one are in use. */
  takePaintId(paintId: number): void {
    this.lastPaintId = Math.max(this.lastPaintId, paintId);
  }

  /** The drawings on a page, the oldest first. */
  drawings(pageId: number): readonly Drawing[] {
    return this.shown.get(pageId) ?? [];
  }

  /** The user's own acts on a page that he can undo, the newest last. */
  undoList(pageId: number): readonly Paint[] {
    return this.standing
      .filter((paint) => paint.uid === this.ownUid && paint.pageId === pageId)
      .sort((a, b) => a.paintId - b.paintId);
  }

  isKnown(name: PaintName): boolean {
    return this.acts.has(nameOf(name));
  }

  /** Whether the service has confirmed the drawing, so that a removal can name it. */
  isHeard(name: PaintName): boolean {
    return (this.acts.get(nameOf(name))?.painted ?? 0) > 0;
  }

  /** All acts that are neither undone nor cleared. */
  private get standing(): Paint[] {
    this.changes.reportObserved();
    const standing: Paint[] = [];
    for (const { name, paint, painted, isDone, wish } of this.acts.values()) {
      if (!paint || !(wish ? wish === "do" : isDone)) continue;
      if (painted === 0 || painted > (this.cleared.get(name.pageId) ?? 0)) standing.push(paint);
    }
    return standing;
  }

  private get shown(): ReadonlyMap<number, Drawing[]> {
    const gone = new Set<Paint | undefined>();
    const pages = new Map<number, Drawing[]>();
    for (const { content } of this.standing) if (isRemoval(content)) gone.add(this.targetOf(content));
    for (const paint of this.standing) {
      if (isRemoval(paint.content) || gone.has(paint)) continue;
      const page = pages.get(paint.pageId);
      if (page) page.push(paint as Drawing);
      else pages.set(paint.pageId, [paint as Drawing]);
    }
    for (const page of pages.values()) page.sort(byTime);
    return pages;
  }

  private targetOf({ removes }: Removal): Paint | undefined {
    const named = this.acts.get(nameOf(removes))?.paint;
    if (named && !isRemoval(named.content)) return named;
    return this.byMoment.get(momentOf(removes));
  }

  /**
   * For removals without a known paint id. If a member drew twice in the same millisecond, the first drawing counts.
   */
  private get byMoment(): ReadonlyMap<string, Paint> {
    const drawings = this.standing.filter(({ content }) => !isRemoval(content)).sort(byTime);
    return new Map(drawings.reverse().map((drawing) => [momentOf(drawing), drawing]));
  }

  private actOf({ uid, pageId, paintId }: PaintName): Act {
    const name = { uid, pageId, paintId };
    const key = nameOf(name);
    const known = this.acts.get(key);
    if (known) return known;
    if (uid === this.ownUid) this.takePaintId(paintId);
    const act: Act = { name, painted: 0, told: 0, isDone: false };
    this.acts.set(key, act);
    return act;
  }

  private tell(act: Act, what: "do" | "undo", sequence: number): void {
    if (act.wish === what) delete act.wish;
    if (sequence >= act.told) Object.assign(act, { told: sequence, isDone: what === "do" });
    this.changes.reportChanged();
  }
}
