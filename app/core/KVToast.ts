import { action, computed, makeObservable, observable, observableRef } from "mobx";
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

/** One toast at a time: a new one takes the place of the last. */
class ToastStore {
  current: Toast | undefined;
  /** Work that has just begun, and shows no spinner yet. */
  private begun = 0;
  private timer: ReturnType<typeof setTimeout> | undefined;
  private readonly queueToast: string[] = [];

  constructor() {
    makeObservable<ToastStore, "replace" | "begun" | "begin">(
      this,
      { current: observableRef, begun: observable, takesTouches: computed, replace: action, begin: action },
      { name: "KVToast" },
    );
  }

  /** Touches reach no page meanwhile. */
  get takesTouches(): boolean {
    return this.begun > 0 || this.current?.shouldIgnore === false;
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
   * begins nothing again.
   */
  async whileWaiting<T>(work: Promise<T>): Promise<T> {
    let spinner: Toast | undefined;
    this.begin(1);
    const timer = setTimeout(() => {
      this.begin(-1);
      this.showLoading();
      spinner = this.current;
    }, 300);
    try {
      return await work;
    } finally {
      if (!spinner) this.begin(-1);
      clearTimeout(timer);
      if (spinner && this.current === spinner) this.loadingDismiss();
    }
  }

  /** Hides whatever is shown. */
  loadingDismiss(): void {
    this.replace(undefined, 0);
  }

  private begin(change: 1 | -1): void {
    this.begun += change;
  }

  private replace(toast: Toast | undefined, seconds: number): void {
    clearTimeout(this.timer);
    this.current = toast;
    if (toast) this.timer = setTimeout(() => this.replace(undefined, 0), seconds * 1000);
  }
}

export const KVToast = new ToastStore();
