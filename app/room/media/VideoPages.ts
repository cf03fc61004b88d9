import { action, computed, computedStruct, makeObservable, observable, observableRef, reaction } from "mobx";
import { KVMeetingRoomUtil } from "../core/KVMeetingRoomUtil";
import type { CommonDataModel } from "../core/state/CommonDataModel";
import type { Place, PlaceKind } from "./Place";
import { renderModeOf, type Seat } from "./seatVideos";

/** A member's cell on a page. */
export interface Cell {
  uid: string;
  /** The index in the page's list, which identifies the cell for the engine. */
  index: number;
  /** "none" is a hidden cell, while another member fills the page. */
  kind: PlaceKind | "none";
  place: Place | undefined;
}

/** The members in a row of pages. While the user turns them, two pages are visible. */
export abstract class VideoPages {
  /** The last page that was fully visible. */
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

  /** "x": the pages are side by side; "y": one below the other. */
  abstract readonly axis: "x" | "y";
  abstract get pageSize(): { width: number; height: number };
  abstract cellsOf(page: number): readonly Cell[];

  /** The size of the area that the page's cells cover. */
  sizeOf(_page: number): { width: number; height: number } {
    return this.pageSize;
  }

  /** The distance from one page to the next, in pixels. */
  get step(): number {
    return this.axis === "x" ? this.pageSize.width : this.pageSize.height;
  }

  get pages(): readonly (readonly string[])[] {
    return this.dataModel.video.uidGroupMap;
  }

  /** The visible pages and their neighbours, which are drawn in advance. No page is added during a turn. */
  get nearPages(): readonly number[] {
    const isNear = (page: number) => this.isSeen(page) || Math.abs(page - this.page) <= 1;
    return this.pages.map((_, page) => page).filter(isNear);
  }

  /** The other members on those pages, and whether their videos are visible. */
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

  /** The cells that the engine draws: all but the user's own. */
  seatsOf(page: number): readonly Seat[] {
    const { members, self } = this.dataModel;
    const isVertical = KVMeetingRoomUtil.isVertical();
    return this.cellsOf(page)
      .filter(({ uid }) => uid !== self.userId)
      .map(({ uid, index, place }) => {
        return { uid, index, place, renderMode: renderModeOf(members.uidVideoSizeMap.get(uid), isVertical) };
      });
  }

  /** The cell of the user's own video, measured from the start of the first page. */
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

  /** The scroll position in pages: 0.5 is half-way from the first to the second. */
  scrolledTo(position: number): void {
    const [first, last] = [Math.floor(position), Math.ceil(position)];
    if (first !== this.seen[0] || last !== this.seen[1]) this.seen = [first, last];
    if (first !== last || first === this.page) return;
    this.turnTo(first);
    this.onPageChanged(first);
  }

  /** Returns to the first page when the current one no longer exists. Returns a function that stops it. */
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
