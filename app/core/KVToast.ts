import { action, makeAutoObservable } from "mobx";
import type { ReactNode } from "react";

/** The position of a toast: 0 at the bottom, 1 in the middle, 2 at the top. */
export type ToastGravity = 0 | 1 | 2;

/** A short message above all pages. */
export interface Toast {
  readonly text: string;
  /** A picture above the text. */
  readonly assetIcon: "" | "livingRoom/tabbar_camera_apply" | "livingRoom/tabbar_microphone_apply";
  readonly gravity: ToastGravity;
  /** Touches reach the page below. If false, they are blocked. */
  readonly shouldIgnore: boolean;
  /** It slides in from below. */
  readonly shouldAnim: boolean;
  /** A spinner or the caller's own view can replace the text. */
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

/** The spinner of `whileWaiting`. It blocks no touches itself: `waits` does. */
const waitingToast: Toast = { ...plain, content: "loading" };

/** In seconds. After that, touches work again even if the work still runs. */
const longestWait = 100;

/** A member's script could otherwise fill the host's screen for hours. */
const mostWaiting = 5;

/** One toast at a time: a new one replaces the last. */
class ToastStore {
  current: Toast | undefined;
  /** How many running tasks block touches. */
  private waits = 0;
  /** How many running tasks take long enough for a spinner, which comes back after each toast. */
  private longWaits = 0;
  private timer: ReturnType<typeof setTimeout> | undefined;
  private readonly queueToast: string[] = [];

  constructor() {
    makeAutoObservable(this, {}, { name: "KVToast", deep: false });
  }

  /** Whether touches are blocked on all pages. */
  get takesTouches(): boolean {
    return this.waits > 0 || this.current?.shouldIgnore === false;
  }

  /** The duration is in seconds. */
  show(text: string, { duration = 2, ...look }: Partial<Omit<Toast, "text" | "content">> & { duration?: number } = {}) {
    this.replace({ ...plain, ...look, text }, duration);
  }

  /** For several toasts in a row. The nth waiting text comes after n × 800 ms. */
  showInQueue(text: string): void {
    if (!this.current && this.queueToast.length === 0) {
      this.show(text, { shouldAnim: true });
      return;
    }
    if (this.queueToast.length >= mostWaiting) return;
    this.queueToast.push(text);
    setTimeout(() => this.show(this.queueToast.shift() as string, { shouldAnim: true }), this.queueToast.length * 800);
  }

  /** A spinner that blocks all touches until `loadingDismiss`, the next toast, or 100 seconds. */
  showLoading(): void {
    this.showCustomWidget("loading");
  }

  showCustomWidget(content: Toast["content"], secondsDuration = 100): void {
    this.replace({ ...plain, shouldIgnore: false, content }, secondsDuration);
  }

  /**
   * Shows a spinner if the work takes longer than 300 ms, and hides only that spinner when the work ends. Touches are
   * blocked from the start, so a second tap cannot start the work again, unless `takesTouches` is false.
   */
  async whileWaiting<T>(work: Promise<T>, { takesTouches = true } = {}): Promise<T> {
    const end = this.wait(takesTouches ? 1 : 0);
    try {
      return await work;
    } finally {
      end();
    }
  }

  /** Hides the current toast or spinner. */
  loadingDismiss(): void {
    this.replace(undefined, 0);
  }

  /** Hides the current toast if it shows one of these texts. */
  withdraw(...texts: string[]): void {
    if (this.current && texts.includes(this.current.text)) this.loadingDismiss();
  }

  /** Starts a wait and returns the function that ends it. */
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
