import { makeAutoObservable } from "mobx";
import type { ReactNode } from "react";
import { throwLater } from "../../platform/throwLater";

/**
 * A page or dialog on a stack. It exists before its view mounts and after that unmounts, so joining, leaving, sending
 * and storing belong in its creation and in `dispose`, never in an effect.
 */
export interface Page {
  /** Lets `popUntil` find the page again. */
  readonly name?: string;
  /** The user fills it in. Until it is closed, the app opens no other page unasked. */
  readonly isForm?: boolean;
  /** The page below stays visible, as under a dialog. */
  readonly overlay?: boolean;
  /** It draws a stack of its own, and only that stack's pages are visible. */
  readonly holdsPages?: boolean;
  /**
   * In milliseconds: how long the page is still drawn after it has left the stack. Full pages slide in and out, unless
   * this is 0. Overlays disappear at once by default.
   */
  readonly exitTime?: number;
  draw(): ReactNode;
  /** Asked when the user goes back. A pop does not ask. */
  mayPop?(): boolean | Promise<boolean>;
  /** Called once, when the page leaves the stack. Its stores must stay readable: the page may still slide out. */
  dispose?(): void;
}

/** Matches the slide in PageStackView.module.css. */
const slideTime = 300;

/** In milliseconds. Ignores the second tap of a double tap whose first tap has closed a page, or opened the column. */
const touchRest = 300;

/** Counted over all stacks, so ids are unique. */
let pushes = 0;

/** One page at its place on a stack. */
export class PushedPage {
  isOpen = true;
  private isDisposed = false;

  constructor(
    readonly id: number,
    readonly page: Page,
    readonly stack: PageStack,
    /** The user has opened it in the column beside the first page. */
    private readonly isFromSide: boolean,
    /** It takes the place of another page, so it appears without an animation. */
    readonly replaces: boolean,
  ) {
    makeAutoObservable(this, {}, { name: "PushedPage", deep: false });
  }

  /** It belongs in the column, also while the window is too narrow for one. */
  get isOfSide(): boolean {
    return this.page.overlay ? this.isFromSide : this.stack.drawn[0] !== this;
  }

  /** It stands in the column beside the first page, or over that column. */
  get isBeside(): boolean {
    const { page, stack, isOfSide } = this;
    return page.overlay ? isOfSide && stack.isSplit : stack.hasSide() && isOfSide;
  }

  /** Removes only this page, wherever it is on the stack. */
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

/**
 * Pages on top of each other. The first one cannot be popped. Where there is room, the others stand in a column beside
 * it, and the user can use both.
 */
export class PageStack {
  /** All pages that are drawn, from the bottom up: the open ones and those that still slide out. */
  drawn: readonly PushedPage[] = [];
  /** What the user sees has just moved. For a moment, this page and those below it ignore touches. */
  resting: PushedPage | undefined;
  private restTimer: ReturnType<typeof setTimeout> | undefined;
  /** The user's last tap was in the column, not in the first page. */
  private isSideTapped = false;

  constructor(
    /** Whether there is room for a column beside the first page. */
    readonly hasSide = () => false,
  ) {
    makeAutoObservable(this, { hasSide: false }, { name: "PageStack", deep: false });
  }

  get pages(): readonly PushedPage[] {
    return this.drawn.filter(({ isOpen }) => isOpen);
  }

  get top(): PushedPage | undefined {
    return this.pages.at(-1);
  }

  /** The pages in the column beside the first one. */
  private get column(): readonly PushedPage[] {
    return this.pages.filter((pushed) => !pushed.page.overlay && pushed.isBeside);
  }

  get isSplit(): boolean {
    return this.column.length > 0;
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
    const { isBeside } = pushed;
    const above = this.drawn.slice(this.drawn.indexOf(pushed) + 1);
    return above.some((other) => other.isOpen && !other.page.overlay && other.isBeside === isBeside);
  }

  /** Whether the user can use the page. Dialogs block all pages. */
  isUsable(pushed: PushedPage): boolean {
    const { top } = this;
    return pushed === top || (pushed === this.drawn[0] && top !== undefined && !top.page.overlay && top.isBeside);
  }

  /** The user taps something in the page or dialog. */
  tap({ isOfSide }: PushedPage): void {
    this.isSideTapped = isOfSide;
  }

  /** A page that the user opens in the first one takes the place of those beside it. */
  push(page: Page): PushedPage {
    pushes += 1;
    const { isSideTapped } = this;
    const replaced = page.overlay || isSideTapped ? [] : this.column;
    const pushed = new PushedPage(pushes, page, this, isSideTapped, replaced.length > 0);
    this.drawn = [...this.drawn, pushed];
    this.drop(replaced);
    // The column moves the first page's buttons, and now stands where they were.
    if (!page.overlay && pushed.isBeside) this.rest(pushed);
    return pushed;
  }

  pop(): void {
    if (this.canPop) this.top?.remove();
  }

  /** Pops all pages above the topmost one of that name. If there is none, pops all but the first page. */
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

  /** The user goes back: pops the top page if it agrees. Returns "leave" if that is the first page. */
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

  /** For a stack inside a page: disposes all pages, even the first, but keeps drawing them. */
  close(): void {
    for (const pushed of this.pages.toReversed()) pushed.dispose();
  }

  private takeOff(dropped: readonly PushedPage[]): void {
    const leaving = dropped.filter(({ isOpen }) => isOpen);
    const uncovered = leaving.filter((pushed) => !this.isCovered(pushed));
    // Hidden pages are removed at once, without sliding out.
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
