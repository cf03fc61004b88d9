import type { MessageShape } from "@bufbuild/protobuf";
import type { NotifySchema } from "../../protocol/generated/whiteboard_pb";

type Notify = MessageShape<typeof NotifySchema>;

/** What one answer of a catch-up carries at most. */
const mostNotifies = 200;
const largestAnswer = 500_000;

/** The running session of a room's whiteboard. */
export class Whiteboard {
  /** When it began, in milliseconds: clients store their drawings under it, so no two sessions share one. */
  readonly id: string;
  readonly pages = new Set<bigint>();
  activePage = 1n;
  /** Whose drawing is which, for those who take theirs back. */
  readonly paints = new Set<string>();
  size = 0;
  /** Numbered from 1 without a gap. */
  readonly notifies: Notify[] = [];

  constructor(
    readonly creator: string,
    former?: Whiteboard,
  ) {
    this.id = String(Math.max(Date.now(), Number(former?.id ?? 0) + 1));
  }

  get sequence(): bigint {
    return BigInt(this.notifies.length);
  }

  /** What happened from one number to another, both included, as far as one answer carries it. -1 is the newest. */
  between(begin: bigint, end: bigint): { notifyList: Notify[]; lastSequence: bigint } {
    const lastSequence = end < 0n || end > this.sequence ? this.sequence : end;
    const wanted = this.notifies.slice(Math.max(0, Number(begin) - 1), Number(lastSequence));
    let size = 0;
    const tooMany = wanted.findIndex(({ notifyData }, index) => {
      size += notifyData.length;
      return index === mostNotifies || (index > 0 && size > largestAnswer);
    });
    return { notifyList: tooMany < 0 ? wanted : wanted.slice(0, tooMany), lastSequence };
  }
}
