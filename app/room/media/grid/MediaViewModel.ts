import { action, computed, computedStruct, makeObservable, observable, observableRef, reaction } from "mobx";
import { KVLogger } from "../../../core/log/KVLogger";
import { KVMeetingRoomUtil } from "../../core/KVMeetingRoomUtil";
import type { CommonDataModel } from "../../core/state/CommonDataModel";
import type { Place, PlaceKind } from "../Place";
import { renderModeOf, type Seat } from "../seatVideos";
import { LivingModeUtil } from "./LivingModeUtil";

/** A member's cell on a page of the grid. */
export interface Cell {
  uid: string;
  /** The place in his page's list, by which the engine knows the cell. */
  index: number;
  /** "none" is a cell behind somebody who fills the page. */
  kind: PlaceKind | "none";
  place: Place | undefined;
}

const places: Record<Cell["kind"], (index: number) => Place | undefined> = {
  quarter: LivingModeUtil.quarter,
  whole: LivingModeUtil.wholePage,
  corner: LivingModeUtil.corner,
  none: () => undefined,
};

/** Who is seen where in the grid. Its pages lie one below the other; while they turn, two of them are seen. */
export class MediaViewModel {
  /** The page that was last seen alone. */
  page = 0;
  private seen: readonly [first: number, last: number] = [0, 0];

  constructor(readonly dataModel: CommonDataModel) {
    makeObservable<MediaViewModel, "seen">(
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
      { name: "_MediaViewModelBase" },
    );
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

  /** One member fills the page if he was chosen to, or if at most one other than oneself is there. */
  cellsOf(page: number): readonly Cell[] {
    const { video, self } = this.dataModel;
    const uids = this.pages[page] ?? [];
    const chosen = uids.find((uid) => uid === video.fullScreenId);
    const others = uids.filter((uid) => uid !== self.userId);
    const isForOne = this.pages.length === 1 && others.length <= 1;
    const filling = chosen ?? (isForOne ? (others[0] ?? self.userId) : undefined);
    return uids.map((uid, index) => {
      const kind = !filling ? "quarter" : uid === filling ? "whole" : chosen ? "none" : "corner";
      return { uid, index, kind, place: places[kind](index) };
    });
  }

  /** Where the user sees himself, counted from the top of the first page. */
  get ownCell(): { place: Place; kind: PlaceKind } | undefined {
    const uid = this.dataModel.self.userId;
    const page = this.pages.findIndex((uids) => uids.includes(uid));
    const { place, kind = "none" } = this.cellsOf(page).find((cell) => cell.uid === uid) ?? {};
    if (!place || kind === "none") return undefined;
    return { kind, place: { ...place, y: page * LivingModeUtil.wholePage().height + place.y } };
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

  turnTo(page: number): void {
    this.page = page;
  }

  /** Where the pages stand, counted in pages: 0.5 is half-way from the first to the second. */
  scrolledTo(position: number): void {
    const [first, last] = [Math.floor(position), Math.ceil(position)];
    if (first !== this.seen[0] || last !== this.seen[1]) this.seen = [first, last];
    if (first !== last || first === this.page) return;
    KVLogger.logInfo(`onPageChanged : ${first}`, "render");
    this.turnTo(first);
    this.dataModel.video.setFullScreenId(undefined);
  }

  /** Turns the pages by itself where it must. The answer ends it. */
  followMembers(): () => void {
    const stops = [
      // Whoever fills the screen is to be seen, wherever he was.
      reaction(
        () => this.pages.findIndex((uids) => uids.some((uid) => uid === this.dataModel.video.fullScreenId)),
        (page) => {
          if (page >= 0) this.turnTo(page);
        },
        { fireImmediately: true },
      ),
      reaction(
        () => this.page > 0 && this.page >= this.pages.length,
        (isGone) => {
          if (isGone) this.turnTo(0);
        },
      ),
    ];
    return () => {
      for (const stop of stops) stop();
    };
  }
}
