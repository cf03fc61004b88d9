import { makeAutoObservable, reaction } from "mobx";
import type { KVIMContentBean } from "./KVIMContentBean";

const loadCount = 20;
const mostShown = 300;

/** In milliseconds: how soon after a line the next one is shown, and after many at once those that follow. */
const pause = 16;
const longPause = 100;

interface ShownLines {
  readonly rows: readonly KVIMContentBean[];
  readonly hasEarlier: boolean;
  readonly hasLater: boolean;
  /** What comes into view: this row at the upper edge, or the end. Without it, all stays where it is. */
  readonly aim?: number | "end";
}

/** The part of the chat's lines that one visit shows. It opens where the user has stopped reading. */
export class ChatWindow {
  shown: ShownLines;
  private start = 0;
  private end = 0;
  /** How many lines there were when new ones were last taken in. */
  private known: number;

  constructor(
    private readonly lines: readonly KVIMContentBean[],
    /** How many lines the user has seen. */
    seen: number,
  ) {
    this.known = lines.length;
    this.shown = this.around(seen);
    makeAutoObservable(this, {}, { name: "ChatWindow", deep: false });
  }

  /** Takes in what is said from now on. The answer ends it. */
  follow(): () => void {
    let rest: ReturnType<typeof setTimeout> | undefined;
    const look = () => {
      rest = undefined;
      const count = this.lines.length - this.known;
      if (count === 0) return;
      this.takeNew();
      // No frame is waited for: a hidden page has none.
      rest = setTimeout(look, count > 1 ? longPause : pause);
    };
    const stop = reaction(
      () => this.lines.length,
      () => rest ?? look(),
      { fireImmediately: true },
    );
    return () => {
      stop();
      clearTimeout(rest);
    };
  }

  /** Earlier lines, of which the last one comes to the upper edge. */
  loadPreData(): void {
    const before = this.start;
    this.start = Math.max(0, before - loadCount);
    this.shown = this.look(Math.max(0, before - this.start - 1));
  }

  loadMoreData(): void {
    this.end = Math.min(this.lines.length, this.end + loadCount);
    this.shown = this.look();
  }

  /** Whatever the user reads, a new line takes him to the end. */
  private takeNew(): void {
    const total = this.lines.length;
    if (this.end < this.known || total - this.start > mostShown) this.around(total);
    this.known = total;
    this.end = total;
    this.shown = this.look("end");
  }

  private around(seen: number): ShownLines {
    this.start = Math.max(0, seen - loadCount);
    this.end = Math.min(this.lines.length, seen + loadCount);
    return this.look(Math.max(0, seen - this.start - 1));
  }

  private look(aim?: number | "end"): ShownLines {
    const { lines, start, end } = this;
    return {
      rows: lines.slice(start, end),
      hasEarlier: start > 0,
      hasLater: end < lines.length,
      ...(aim !== undefined && { aim }),
    };
  }
}
