import { action, makeAutoObservable } from "mobx";
import type { ReactNode } from "react";

/** Where a toast stands: at the bottom, in the middle or at the top. */
export type ToastGravity = 0 | 1 | 2;

/** A short message above all pages. */
export interface Toast {
  readonly text: string;
  /** A picture above the text. */
  readonly assetIcon: "" | "livingRoom/tabbar_camera_apply" | "livingRoom/tabbar_microphone_apply";
  readonly gravity: ToastGravity;
  /** Touches pass through. */
  readonly shouldIgnore: boolean;
  /** It comes in from below. */
  readonly shouldAnim: boolean;
  /** A spinner, or a view of the caller's, in place of the text. */
  readonly content: "text" | "loading" | (() => ReactNode);
}

const plain: Toast = {
  text: "",
  assetIcon: "",
  gravity: 1,
  shouldIgnore: true,
  shouldAnim: false,
  content: "text",
};

/** While something is under way. Whether it takes the touches is for whoever waits to say. */
const waitingToast: Toast = { ...plain, content: "loading" };

/** In seconds. What takes longer holds nobody up. */
const longestWait = 100;

/** One toast at a time: a new one takes the place of the last. */
class ToastStore {
  current: Toast | undefined;
  /** Work that the user waits for, and does nothing else meanwhile. */
  private waits = 0;
  /** Some of it takes long enough to show a spinner, which comes back after each toast. */
  private longWaits = 0;
  private timer: ReturnType<typeof setTimeout> | undefined;
  private readonly queueToast: string[] = [];

  constructor() {
    makeAutoObservable(this, {}, { name: "KVToast", deep: false });
  }

  /** Touches reach no page meanwhile. */
  get takesTouches(): boolean {
    return this.waits > 0 || this.current?.shouldIgnore === false;
  }

  /** The duration counts seconds. */
  show(text: string, { duration = 2, ...look }: Partial<Omit<Toast, "text" | "content">> & { duration?: number } = {}) {
    this.replace({ ...plain, ...look, text }, duration);
  }

  /** For toasts that come in a row: each waits 800 ms for every text that waits by then, itself included. */
  showInQueue(text: string): void {
    if (!this.current && this.queueToast.length === 0) {
      this.show(text, { shouldAnim: true });
      return;
    }
    this.queueToast.push(text);
    setTimeout(() => this.show(this.queueToast.shift() as string, { shouldAnim: true }), this.queueToast.length * 800);
  }

  /** A spinner that takes all touches until `loadingDismiss`, the next toast, or 100 seconds. */
  showLoading(): void {
    this.showCustomWidget("loading");
  }

  showCustomWidget(content: Toast["content"], secondsDuration = 100): void {
    this.replace({ ...plain, shouldIgnore: false, content }, secondsDuration);
  }

  /**
   * A spinner for work that takes longer than people notice. It ends with the work and hides nothing else. A second tap
   * begins nothing again, unless the work takes no touches.
   */
  async whileWaiting<T>(work: Promise<T>, { takesTouches = true } = {}): Promise<T> {
    const end = this.wait(takesTouches ? 1 : 0);
    try {
      return await work;
    } finally {
      end();
    }
  }

  /** Hides whatever is shown. */
  loadingDismiss(): void {
    this.replace(undefined, 0);
  }

  /** Hides the toast that says one of these texts, and no other. */
  withdraw(...texts: string[]): void {
    if (this.current && texts.includes(this.current.text)) this.loadingDismiss();
  }

  /** Begins a wait. The answer ends it, once. */
  private wait(taken: 0 | 1): () => void {
    let isLong = false;
    let isOver = false;
    this.waits += taken;
    const showing = setTimeout(() => {
      isLong = true;
      this.longWaits += 1;
      this.replace(waitingToast, longestWait);
    }, 300);
    const end = action(() => {
      clearTimeout(showing);
      clearTimeout(givingUp);
      if (isOver) return;
      isOver = true;
      this.waits -= taken;
      if (!isLong) return;
      this.longWaits -= 1;
      if (this.longWaits === 0 && this.current === waitingToast) this.loadingDismiss();
    });
    const givingUp = setTimeout(end, longestWait * 1000);
    return end;
  }

  private replace(toast: Toast | undefined, seconds: number): void {
    clearTimeout(this.timer);
    this.current = toast;
    if (!toast) return;
    const next = () => this.replace(this.longWaits > 0 ? waitingToast : undefined, longestWait);
    this.timer = setTimeout(next, seconds * 1000);
  }
}

export const KVToast = new ToastStore();
