import { makeAutoObservable, reaction } from "mobx";
import type { KVIMContentBean } from "./KVIMContentBean";

const loadCount = 20;
const mostShown = 300;

/** In milliseconds: the wait after one new line, and after several at once, before the next ones are shown. */
const pause = 16;
const longPause = 100;

interface ShownLines {
  readonly rows: readonly KVIMContentBean[];
  readonly hasEarlier: boolean;
  readonly hasLater: boolean;
  /** Where to scroll: this row to the top, or to the end. Without it, the position stays. */
  readonly aim?: number | "end";
}

/** The chat lines that the open chat page shows. It opens where the user stopped reading. */
export class ChatWindow {
  shown: ShownLines;
  private start = 0;
  private end = 0;
  /** The number of lines when new ones were last added. */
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

  /** Adds new lines as they come. Returns a function that stops it. */
  follow(): () => void {
    let rest: ReturnType<typeof setTimeout> | undefined;
    const look = () => {
      rest = undefined;
      const count = this.lines.length - this.known;
      if (count === 0) return;
      this.takeNew();
      // A timer, not an animation frame: a hidden page gets no frames.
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

  /** Loads earlier lines, and scrolls the last of them to the top. */
  loadPreData(): void {
    const before = this.start;
    this.start = Math.max(0, before - loadCount);
    this.shown = this.look(Math.max(0, before - this.start - 1));
  }

  loadMoreData(): void {
    this.end = Math.min(this.lines.length, this.end + loadCount);
    this.shown = this.look();
  }

  /** A new line always scrolls to the end, wherever the user is reading. */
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
