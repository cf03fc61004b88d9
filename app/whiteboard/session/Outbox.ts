import { Rescode } from "../../../protocol/generated/global_pb";
import { KVToast } from "../../core/KVToast";
import { getLocale } from "../../core/texts/KVLocale";
import { pause } from "../../platform/pause";
import type { BoardActs } from "../board/BoardActs";
import type { Paint } from "../board/Paint";
import type { SessionRequests } from "./KVWBRequestModel";

interface Errand {
  readonly paint: Paint;
  readonly wish: "do" | "undo";
}

const pauseWithoutAnswer = 2_000;
/** In milliseconds. With a working network, the answer comes sooner. */
const longWait = 500;

/**
 * Sends the user's own acts to the service, one after the other. Without an answer, an act is sent again: a second
 * notify for the same act changes nothing on any board.
 */
export class Outbox {
  private errands: Errand[] = [];
  private isRunning = false;
  private waiting: ReturnType<typeof setTimeout> | undefined;

  constructor(
    private readonly requests: Pick<SessionRequests, "whiteBoardPaint" | "whiteBoardUndo">,
    private readonly acts: BoardActs,
    /** Aborted when the session ends. */
    private readonly signal: AbortSignal,
    /** Called when the service does not know the session. */
    private readonly onGone: () => void,
    /** Called when acts have to wait, so that they are saved at once: when the page closes, it is too late. */
    private readonly onWait: () => void,
  ) {}

  add(paint: Paint, wish: "do" | "undo"): void {
    this.acts.wish(paint, wish);
    this.errands.push({ paint, wish });
    if (!this.isRunning) void this.run();
    clearTimeout(this.waiting);
    this.waiting = setTimeout(() => {
      if (this.errands.length > 0 && !this.signal.aborted) this.onWait();
    }, longWait);
  }

  private async run(): Promise<void> {
    this.isRunning = true;
    let isCut = false;
    for (let errand = this.errands[0]; errand && !this.signal.aborted; errand = this.errands[0]) {
      const { whiteBoardPaint, whiteBoardUndo } = this.requests;
      const answer = await (errand.wish === "do" ? whiteBoardPaint : whiteBoardUndo)(errand.paint);
      // Tell the user only once that he is offline.
      if (!answer && !isCut && !this.signal.aborted) KVToast.show(getLocale("Sign_bad_network"));
      isCut = !answer;
      if (!answer) await pause(pauseWithoutAnswer, this.signal);
      else if (answer.rescode === 0) this.errands.shift();
      else if (answer.rescode === Rescode.SessionNotFound) this.onGone();
      else this.takeBack(errand, answer.errMsg);
    }
    this.isRunning = false;
  }

  private takeBack({ paint, wish }: Errand, reason: string): void {
    this.errands.shift();
    // If a drawing was refused, its undo must not be sent.
    if (wish === "do") this.errands = this.errands.filter((errand) => errand.paint !== paint);
    this.acts.forgetWish(paint, wish);
    if (!this.signal.aborted) KVToast.show(reason);
  }
}
