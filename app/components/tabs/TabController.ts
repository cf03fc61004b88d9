import { action, makeObservable, observable } from "mobx";

/** What a tab bar and the pages below it share: which tab is chosen, and how far the pages have moved. */
export class TabController {
  index: number;
  /** In tabs: half a drag from the first to the second stands at 0.5. */
  position: number;
  /** Where the pages go by themselves after a tap, and from where. */
  private way: { from: number; to: number } | undefined;
  private movePages: ((index: number) => void) | undefined;

  constructor(index = 0) {
    this.index = index;
    this.position = index;
    makeObservable(this, { index: observable, position: observable, animateTo: action, follow: action });
  }

  animateTo(index: number): void {
    if (index === this.index) return;
    this.way = { from: this.position, to: index };
    this.index = index;
    if (this.movePages) this.movePages(index);
    else this.follow(index);
  }

  /** The pages stand somewhere else now. */
  follow(position: number): void {
    this.position = position;
    if (this.way && Math.abs(position - this.way.to) < 0.01) this.way = undefined;
    if (!this.way) this.index = Math.round(position);
  }

  /** A finger has caught the pages on their way. */
  release(): void {
    this.way = undefined;
  }

  /** How much a tab is the chosen one, 0 to 1. What lies between two ends of a way stays as it is. */
  shareOf(tab: number): number {
    const { position, way } = this;
    if (!way || way.from === way.to) return Math.max(0, 1 - Math.abs(position - tab));
    const done = Math.min(1, Math.abs((position - way.from) / (way.to - way.from)));
    return tab === way.to ? done : tab === Math.round(way.from) ? 1 - done : 0;
  }

  /** The pages sign up here. */
  moveWith(movePages: (index: number) => void): () => void {
    this.movePages = movePages;
    return () => {
      this.movePages = undefined;
    };
  }
}
