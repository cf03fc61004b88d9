import { action, makeObservable, observable } from "mobx";
import { unawaited } from "../../../core/log/KVLogger";
import { LocalStorage } from "../../../core/preferences/LocalStorage";
import { frame } from "../../../platform/frame/frame";
import { Screen } from "../../../platform/frame/Screen";
import { type Cell, VideoPages } from "../VideoPages";

const guideKey = "meeting_share_guide_key_1.3.0";
const cellsOfPage = 3;

/** The strip of members over a shared screen. Its pages are side by side. */
export class KVPresentationViewModel extends VideoPages {
  readonly axis = "x";
  /** The strip is hidden, and the shared screen fills the room. */
  isFullScreen = false;
  /** Shows the user how to hide the strip, until he confirms it once. */
  isShowScrollGuide = false;

  constructor(dataModel: VideoPages["dataModel"]) {
    super(dataModel);
    makeObservable(this, {
      isFullScreen: observable,
      isShowScrollGuide: observable,
      setFullScreen: action,
      setIsShowScrollGuide: action,
    });
    unawaited(this.checkIfShownGuide(), "KVPresentationViewModel");
  }

  /** Three cells fill the width of a phone. On larger screens they do not grow further. */
  get cellSize(): { width: number; height: number } {
    const room = Screen.meetingWidth - Screen.leftMargin - Screen.rightMargin;
    const isVertical = !frame.isOnSide;
    const width = Math.min(Math.floor(room / cellsOfPage), isVertical ? 138 : 270);
    return { width, height: Math.floor(isVertical ? width * 1.8 : width / 1.8) };
  }

  get pageSize(): { width: number; height: number } {
    const { width, height } = this.cellSize;
    return { width: width * cellsOfPage, height };
  }

  /** Only as wide as its cells, so that the shared screen is visible beside them. */
  override sizeOf(page: number): { width: number; height: number } {
    const { width, height } = this.cellSize;
    return { width: width * this.cellsOf(page).length, height };
  }

  cellsOf(page: number): readonly Cell[] {
    const { width, height } = this.cellSize;
    return (this.pages[page] ?? []).map((uid, index) => ({
      uid,
      index,
      kind: "strip",
      place: { x: index * width, y: 0, width, height },
    }));
  }

  override isSeen(page: number): boolean {
    return !this.isFullScreen && super.isSeen(page);
  }

  setFullScreen(isFullScreen: boolean): void {
    this.isFullScreen = isFullScreen;
  }

  setIsShowScrollGuide(isShown: boolean): void {
    this.isShowScrollGuide = isShown;
  }

  knowsGuide(): void {
    this.setIsShowScrollGuide(false);
    unawaited(LocalStorage.set(guideKey, guideKey), "KVPresentationViewModel");
  }

  private async checkIfShownGuide(): Promise<void> {
    this.setIsShowScrollGuide((await LocalStorage.get(guideKey)) === null);
  }
}
