import { action, computed, computedStruct, makeObservable, observable, observableRef, reaction } from "mobx";
import { KVMeetingRoomUtil } from "../core/KVMeetingRoomUtil";
import type { CommonDataModel } from "../core/state/CommonDataModel";
import type { Place, PlaceKind } from "./Place";
import { renderModeOf, type Seat } from "./seatVideos";

/** A member's cell on a page. */
export interface Cell {
  uid: string;
  /** The place in his page's list, by which the engine knows the cell. */
  index: number;
  /** "none" is a cell behind somebody who fills the page. */
  kind: PlaceKind | "none";
  place: Place | undefined;
}

/** The members in pages, which lie in a row. While they turn, two of them are seen. */
export abstract class VideoPages {
  /** The page that was last seen alone. */
  page = 0;
  private seen: readonly [first: number, last: number] = [0, 0];

  constructor(readonly dataModel: CommonDataModel) {
    makeObservable<VideoPages, "seen">(
      this,
      {
        page: observable,
        seen: observableRef,
        nearPages: computedStruct,
        videos: computed,
        ownCell: computedStruct,
        turnTo: action,
        scrolledTo: action,
      },
      { name: "VideoPages" },
    );
  }

  /** They lie beside each other, or one below the other. */
  abstract readonly axis: "x" | "y";
  abstract get pageSize(): { width: number; height: number };
  abstract cellsOf(page: number): readonly Cell[];

  /** The part of a page that its cells cover. */
  sizeOf(_page: number): { width: number; height: number } {
    return this.pageSize;
  }

  /** How far it is from one page to the next. */
  get step(): number {
    return this.axis === "x" ? this.pageSize.width : this.pageSize.height;
  }

  get pages(): readonly (readonly string[])[] {
    return this.dataModel.video.uidGroupMap;
  }

  /** The pages that are seen, and those that the next turn brings in. No new one is made while they move. */
  get nearPages(): readonly number[] {
    const isNear = (page: number) => this.isSeen(page) || Math.abs(page - this.page) <= 1;
    return this.pages.map((_, page) => page).filter(isNear);
  }

  /** The members of those pages but oneself, and whether their videos are seen. */
  get videos(): ReadonlyMap<string, boolean> {
    const cells = this.nearPages.flatMap((page) =>
      this.cellsOf(page).map(({ uid, place }) => [uid, place !== undefined && this.isSeen(page)] as const),
    );
    return new Map(cells.filter(([uid]) => uid !== this.dataModel.self.userId));
  }

  isSeen(page: number): boolean {
    const [first, last] = this.seen;
    return page >= first && page <= last;
  }

  /** The cells that the engine draws: all but the own one. */
  seatsOf(page: number): readonly Seat[] {
    const { members, self } = this.dataModel;
    const isVertical = KVMeetingRoomUtil.isVertical();
    return this.cellsOf(page)
      .filter(({ uid }) => uid !== self.userId)
      .map(({ uid, index, place }) => {
        return { uid, index, place, renderMode: renderModeOf(members.uidVideoSizeMap.get(uid), isVertical) };
      });
  }

  /** Where the user sees himself, counted from the start of the first page. */
  get ownCell(): { place: Place; kind: PlaceKind } | undefined {
    const uid = this.dataModel.self.userId;
    const page = this.pages.findIndex((uids) => uids.includes(uid));
    const { place, kind = "none" } = this.cellsOf(page).find((cell) => cell.uid === uid) ?? {};
    if (!place || kind === "none") return undefined;
    return { kind, place: { ...place, [this.axis]: page * this.step + place[this.axis] } };
  }

  turnTo(page: number): void {
    this.page = page;
  }

  /** Where the pages stand, counted in pages: 0.5 is half-way from the first to the second. */
  scrolledTo(position: number): void {
    const [first, last] = [Math.floor(position), Math.ceil(position)];
    if (first !== this.seen[0] || last !== this.seen[1]) this.seen = [first, last];
    if (first !== last || first === this.page) return;
    this.turnTo(first);
    this.onPageChanged(first);
  }

  /** Turns the pages by itself where it must. The answer ends it. */
  followMembers(): () => void {
    return reaction(
      () => this.page > 0 && this.page >= this.pages.length,
      (isGone) => {
        if (isGone) this.turnTo(0);
      },
    );
  }

  /** The user has turned to another page. */
  protected onPageChanged(_page: number): void {}
}
