import { reaction } from "mobx";
import { KVLogger } from "../../../core/log/KVLogger";
import { type Cell, VideoPages } from "../VideoPages";
import { LivingModeUtil } from "./LivingModeUtil";

const places = {
  quarter: LivingModeUtil.quarter,
  whole: LivingModeUtil.wholePage,
  corner: LivingModeUtil.corner,
  none: () => undefined,
};

/** The places of the members in the grid. Its pages are one below the other. */
export class MediaViewModel extends VideoPages {
  readonly axis = "y";

  get pageSize(): { width: number; height: number } {
    return LivingModeUtil.wholePage();
  }

  /** One member fills the page if he is in full screen, or if there is at most one besides the user. */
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

  /** Also turns to the page of the member in full screen. */
  override followMembers(): () => void {
    const stops = [
      reaction(
        () => this.pages.findIndex((uids) => uids.some((uid) => uid === this.dataModel.video.fullScreenId)),
        (page) => {
          if (page >= 0) this.turnTo(page);
        },
        { fireImmediately: true },
      ),
      super.followMembers(),
    ];
    return () => {
      for (const stop of stops) stop();
    };
  }

  protected override onPageChanged(page: number): void {
    KVLogger.logInfo(`onPageChanged : ${page}`, "render");
    this.dataModel.video.setFullScreenId(undefined);
  }
}
