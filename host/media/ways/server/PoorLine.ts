import { PictureSize } from "../../../../protocol/mediaServer";

const tooManyMissing = 0.15;
/**
 * After this many bad checks in a row a size counts as too large. With smaller videos a line needs some seconds to
 * recover.
 */
const poorLooks = { [PictureSize.whole]: 1, [PictureSize.small]: 4, [PictureSize.none]: Number.POSITIVE_INFINITY };
/** The server goes on with the whole page until the small one arrives, and that takes some seconds longer. */
const moreForScreens = 2;
const firstPause = 30_000;

/**
 * Chooses the size of the other members' videos. The media server sends at full rate, however slow the viewer's line
 * is. Voices have priority.
 */
export class PoorLine {
  size: PictureSize = PictureSize.whole;
  private poor = 0;
  private changedAt = 0;
  /** The time of the last try with larger videos, unless it has failed. */
  private triedAt = Number.NEGATIVE_INFINITY;
  private pause = firstPause;

  /** Called every two seconds with the share of packets missing since the last call. */
  look(missing: number, now: number, showsScreen = false): void {
    this.poor = missing > tooManyMissing ? this.poor + 1 : 0;
    const isSmallScreen = showsScreen && this.size === PictureSize.small;
    if (this.poor >= poorLooks[this.size] + (isSmallScreen ? moreForScreens : 0)) {
      if (now - this.triedAt < this.pause) this.pause *= 2;
      this.triedAt = Number.NEGATIVE_INFINITY;
      this.change(-1, now);
    } else if (this.size !== PictureSize.whole && now - this.changedAt >= this.pause) {
      this.triedAt = now;
      this.change(1, now);
    }
  }

  private change(by: 1 | -1, now: number): void {
    this.size = (this.size + by) as PictureSize;
    this.changedAt = now;
    this.poor = 0;
  }
}
