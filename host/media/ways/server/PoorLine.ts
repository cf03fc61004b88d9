import { PictureSize } from "../../../../protocol/mediaServer";

const tooManyMissing = 0.15;
/** So many looks in a row show that a size is too large. With smaller pictures a line needs some seconds to clear. */
const poorLooks = { [PictureSize.whole]: 1, [PictureSize.small]: 4, [PictureSize.none]: Number.POSITIVE_INFINITY };
const firstPause = 30_000;

/**
 * Chooses how large the pictures of the others may be. The media server sends each viewer what it gets, however little
 * his line takes. Voices go first.
 */
export class PoorLine {
  size: PictureSize = PictureSize.whole;
  private poor = 0;
  private changedAt = 0;
  /** The last try with larger pictures, unless it has failed. */
  private triedAt = Number.NEGATIVE_INFINITY;
  private pause = firstPause;

  /** Comes every two seconds, with the share of the packets that were missing since. */
  look(missing: number, now: number): void {
    this.poor = missing > tooManyMissing ? this.poor + 1 : 0;
    if (this.poor >= poorLooks[this.size]) {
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
