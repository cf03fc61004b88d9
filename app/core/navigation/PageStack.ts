import { makeAutoObservable } from "mobx";
import type { ReactNode } from "react";
import { throwLater } from "../../platform/throwLater";

/**
 * A page or dialog that somebody pushes on a stack. It is made before it is drawn and outlives every drawing of it, so
 * what it joins, leaves, sends and stores belongs into its making and its `dispose`, never into an effect.
 */
export interface Page {
  /** Lets `popUntil` find the page again. */
  readonly name?: string;
  /** What lies below stays visible, as under a dialog. */
  readonly overlay?: boolean;
  /** It draws a stack of its own, whose pages are what people see. */
  readonly holdsPages?: boolean;
  /**
   * Milliseconds for which the page is still drawn after it left the stack. A full page slides in and out unless this is
   * 0; an overlay is gone at once.
   */
  readonly exitTime?: number;
  draw(): ReactNode;
  /** Asked when the user goes back. A pop does not ask. */
  mayPop?(): boolean | Promise<boolean>;
  /** Comes once, as soon as the page leaves the stack. Its stores stay readable: it may still be drawn on its way out. */
  dispose?(): void;
}

/** Matches the slide in PageStackView.module.css. */
const slideTime = 300;

/** The second tap of two quick ones is meant for what the first one has closed, in milliseconds. */
const touchRest = 300;

/** On all stacks. */
let pushes = 0;

/** One page at its place on a stack. */
export class PushedPage {
  isOpen = true;
  private isDisposed = false;

  constructor(
    readonly id: number,
    readonly page: Page,
    readonly stack: PageStack,
  ) {
    makeAutoObservable(this, {}, { name: "PushedPage", deep: false });
  }

  /** Takes away this page and no other, wherever it lies. */
  remove(): void {
    this.stack.drop([this]);
  }

  dispose(): void {
    if (this.isDisposed) return;
    this.isDisposed = true;
    try {
      this.page.dispose?.();
    } catch (error) {
      throwLater(error);
    }
  }
}

/** Pages on top of each other. The first one stays, whatever is popped. */
export class PageStack {
  /** Everything that is drawn, from the bottom up: the open pages and those on their way out. */
  drawn: readonly PushedPage[] = [];
  /** Something that lay on this page has just closed: it takes no touch yet, nor does anything below it. */
  resting: PushedPage | undefined;
  private restTimer: ReturnType<typeof setTimeout> | undefined;

  constructor() {
    makeAutoObservable(this, {}, { name: "PageStack", deep: false });
  }

  get pages(): readonly PushedPage[] {
    return this.drawn.filter(({ isOpen }) => isOpen);
  }

  get top(): PushedPage | undefined {
    return this.pages.at(-1);
  }

  get canPop(): boolean {
    return this.pages.length > 1;
  }

  /** The topmost page of that name. */
  find(name: string): PushedPage | undefined {
    return this.pages.findLast(({ page }) => page.name === name);
  }

  /** Whether an open page hides this one. */
  isCovered(pushed: PushedPage): boolean {
    return this.drawn.slice(this.drawn.indexOf(pushed) + 1).some(({ isOpen, page }) => isOpen && !page.overlay);
  }

  push(page: Page): PushedPage {
    pushes += 1;
    const pushed = new PushedPage(pushes, page, this);
    this.drawn = [...this.drawn, pushed];
    return pushed;
  }

  pop(): void {
    if (this.canPop) this.top?.remove();
  }

  /** Pops what lies above the topmost page of that name; without one, all but the first page. */
  popUntil(name: string): void {
    const { pages } = this;
    const target = Math.max(
      0,
      pages.findLastIndex(({ page }) => page.name === name),
    );
    this.drop(pages.slice(target + 1));
  }

  popToRoot(): void {
    this.drop(this.pages.slice(1));
  }

  /** The user goes back: pops the top page if it agrees. "leave" when the first page agrees, for there is nothing below. */
  async back(): Promise<"stay" | "leave"> {
    const { top } = this;
    if (top?.page.mayPop && !(await top.page.mayPop())) return "stay";
    if (top !== this.pages[0]) top?.remove();
    else if (!this.canPop) return "leave";
    return "stay";
  }

  drop(dropped: readonly PushedPage[]): void {
    this.takeOff(dropped);
    for (const pushed of dropped.toReversed()) pushed.dispose();
  }

  /** For whoever keeps a stack inside a page: ends all pages, the first one too, and leaves the picture as it stands. */
  close(): void {
    for (const pushed of this.pages.toReversed()) pushed.dispose();
  }

  private takeOff(dropped: readonly PushedPage[]): void {
    const leaving = dropped.filter(({ isOpen }) => isOpen);
    const uncovered = leaving.filter((pushed) => !this.isCovered(pushed));
    // What nobody sees needs no way out.
    const seen = uncovered.filter(({ page }) => exitTime(page) > 0);
    for (const pushed of leaving) pushed.isOpen = false;
    this.drawn = this.drawn.filter((pushed) => !leaving.includes(pushed) || seen.includes(pushed));
    for (const pushed of seen) setTimeout(() => this.forget(pushed), exitTime(pushed.page));
    if (uncovered.length > 0) this.rest(this.top);
  }

  private rest(page: PushedPage | undefined): void {
    clearTimeout(this.restTimer);
    this.resting = page;
    if (page) this.restTimer = setTimeout(() => this.rest(undefined), touchRest);
  }

  private forget(pushed: PushedPage): void {
    this.drawn = this.drawn.filter((drawn) => drawn !== pushed);
  }
}

function exitTime({ exitTime, overlay }: Page): number {
  return exitTime ?? (overlay ? 0 : slideTime);
}
