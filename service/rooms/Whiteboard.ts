import { isMessage, type Message } from "@bufbuild/protobuf";
import {
  WhiteBoardAddPageNotifySchema,
  WhiteBoardGoPageNotifySchema,
  WhiteBoardPaintNotifySchema,
} from "../../protocol/generated/broadcast_pb";
import type { Notify } from "../../protocol/generated/whiteboard_pb";
import { whiteboardLimits } from "../../protocol/whiteboardLimits";

/** The limits of one answer to a catch-up. */
const mostNotifies = 200;
const largestAnswer = 500_000;

/** In bytes: the memory that a notify takes beside its data. */
const notifySize = 500;

/** The running session of a room's whiteboard. */
export class Whiteboard {
  readonly pages = new Set<bigint>();
  activePage = 1n;
  size = 0;
  /** Numbered from 1 without a gap. */
  readonly notifies: Notify[] = [];
  /** All drawings with their owners, since users can only undo their own. */
  private readonly paints = new Set<string>();

  constructor(
    /** Who opened it. While he is away, another member shares it. */
    readonly creator: string,
    /** Unique, since clients store drawings under it. */
    readonly id: string,
  ) {}

  /** Whether it has all its pages. Before that, nobody else can join it. */
  get isReady(): boolean {
    return this.pages.has(BigInt(whiteboardLimits.lastPage));
  }

  get sequence(): bigint {
    return BigInt(this.notifies.length);
  }

  /** Adds a notify. The whole state of a session follows from its notifies. */
  add(notify: Notify, told: Message): void {
    this.notifies.push(notify);
    this.size += notifySize + notify.notifyData.length;
    if (isMessage(told, WhiteBoardAddPageNotifySchema)) this.pages.add(told.pageId);
    if (isMessage(told, WhiteBoardGoPageNotifySchema)) this.activePage = told.pageId;
    if (isMessage(told, WhiteBoardPaintNotifySchema)) this.paints.add(paintName(told.uid, told.pageId, told.paintId));
  }

  hasPaint(uid: string, pageId: bigint, paintId: bigint): boolean {
    return this.paints.has(paintName(uid, pageId, paintId));
  }

  /** The notifies from `begin` to `end`, both included, as many as fit into one answer. -1 is the newest. */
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

function paintName(uid: string, pageId: bigint, paintId: bigint): string {
  return `${uid} ${pageId} ${paintId}`;
}
