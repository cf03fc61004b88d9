import { makeAutoObservable } from "mobx";

/** What a tab bar and the pages below it share: which tab is chosen, and how far the pages have moved. */
export class TabController {
  index: number;
  /** In tabs: 0.5 is half-way from the first to the second. */
  position: number;
  /** The way that the pages move by themselves after a tap. */
  private way: { from: number; to: number } | undefined;
  private movePages: ((index: number) => void) | undefined;

  constructor(index = 0) {
    this.index = index;
    this.position = index;
    makeAutoObservable(this, {}, { name: "TabController", deep: false });
  }

  animateTo(index: number): void {
    if (index === this.index) return;
    this.way = { from: this.position, to: index };
    this.index = index;
    if (this.movePages) this.movePages(index);
    else this.follow(index);
  }

  /** The pages have moved. */
  follow(position: number): void {
    this.position = position;
    if (this.way && Math.abs(position - this.way.to) < 0.01) this.way = undefined;
    if (!this.way) this.index = Math.round(position);
  }

  /** A finger has stopped the moving pages. */
  release(): void {
    this.way = undefined;
  }

  /** How much a tab is chosen, 0 to 1. After a tap, this changes only for the old and the new tab. */
  shareOf(tab: number): number {
    const { position, way } = this;
    if (!way || way.from === way.to) return Math.max(0, 1 - Math.abs(position - tab));
    const done = Math.min(1, Math.abs((position - way.from) / (way.to - way.from)));
    return tab === way.to ? done : tab === Math.round(way.from) ? 1 - done : 0;
  }

  /** Sets the function that moves the pages. */
  moveWith(movePages: (index: number) => void): () => void {
    this.movePages = movePages;
    return () => {
      this.movePages = undefined;
    };
  }
}
