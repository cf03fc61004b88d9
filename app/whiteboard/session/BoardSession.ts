import { makeAutoObservable, runInAction } from "mobx";
import { Rescode } from "../../../protocol/generated/global_pb";
import { whiteboardLimits } from "../../../protocol/whiteboardLimits";
import { KVToast } from "../../core/KVToast";
import { unawaited } from "../../core/log/KVLogger";
import { signedIn } from "../../core/signedIn";
import { getLocale } from "../../core/texts/KVLocale";
import { pause } from "../../platform/pause";
import type { WhiteBoardNotify } from "../../requests/KVBroadcastDispatcher";
import { KVCodeConvertMsgHelper } from "../../requests/KVCodeConvertMsgHelper";
import { BoardActs } from "../board/BoardActs";
import type { Content, Drawing, Paint } from "../board/Paint";
import { writePaintStream } from "../board/paintStream";
import { WBLogger } from "../board/WBLogger";
import { applyKept, applyNotify } from "./applyNotify";
import { HeardNumbers } from "./HeardNumbers";
import { KVWBRequestModel, type SessionRequests } from "./KVWBRequestModel";
import { Outbox } from "./Outbox";
import { WBHistoryUtil } from "./WBHistoryUtil";

const pauseAfterFailure = 2_000;

function partsOf<Act extends Paint>(act: Act, acts: readonly Act[]): readonly Act[] {
  return acts.filter(({ uid, timeStamp }) => uid === act.uid && timeStamp === act.timeStamp);
}

/** One session of a room's whiteboard, as the user sees it. */
export class BoardSession {
  readonly acts = new BoardActs(signedIn.uid);
  /** The page that all members see, from 1 on. */
  pageId = 1;
  /** Whether all earlier drawings have arrived. Until then the user cannot draw. */
  hasHistory = false;
  /** The session has ended. Its drawings stay visible until a new session replaces it. */
  isOver = false;

  private readonly requests: SessionRequests;
  private readonly heard = new HeardNumbers();
  private readonly outbox: Outbox;
  private readonly end = new AbortController();
  /** The number of the last notify that turned the page. */
  private turned = 0;
  private lastTimeStamp = 0;
  private catchingUp: Promise<void> | undefined;
  /** The user's own drawings as saved on the phone. Shown until the history has arrived. */
  private kept: readonly Drawing[] = [];

  constructor(
    readonly roomId: string,
    readonly sessionId: string,
    /** In seconds. */
    heartbeatInterval: number,
    private readonly onGone: () => void,
  ) {
    this.requests = KVWBRequestModel.of({ roomId, sessionId });
    this.outbox = new Outbox(this.requests, this.acts, this.end.signal, onGone, () => this.save());
    makeAutoObservable(this, {}, { name: "BoardSession", deep: false });
    const timer = setInterval(() => void this.beat(), Math.max(1, heartbeatInterval) * 1000);
    this.end.signal.addEventListener("abort", () => clearInterval(timer));
  }

  /** Whether the board is ready for drawing. The user may still lack the right to draw. */
  get isReady(): boolean {
    return this.hasHistory && !this.isOver;
  }

  /** Handles a push for this session. */
  hear(notify: WhiteBoardNotify): void {
    this.heard.add(Number(notify.sequence));
    applyNotify(this, notify);
    if (this.heard.firstMissing <= this.heard.newest) void this.catchUp();
  }

  /**
   * Never returns a time stamp twice: when the page was busy, the browser then reports several strokes within a
   * millisecond.
   */
  nextTimeStamp(): number {
    this.lastTimeStamp = Math.max(Date.now(), this.lastTimeStamp + 1);
    return this.lastTimeStamp;
  }

  /**
   * Adds a drawing or a removal: on this board at once, on the others when the service has it. Parts with the same time
   * stamp are undone and erased together, also after a reload.
   */
  add(content: Content, pageId: number, timeStamp = this.nextTimeStamp()): void {
    const { acts } = this;
    const paint = { uid: acts.ownUid, pageId, paintId: acts.nextPaintId(), timeStamp, content };
    if (writePaintStream(content).length > whiteboardLimits.largestPaint)
      KVToast.show(KVCodeConvertMsgHelper.codeToMessage(Rescode.BeyondMaxPaintLimit, ""));
    else this.outbox.add(paint, "do");
  }

  remove(drawing: Drawing): void {
    const now = this.nextTimeStamp();
    for (const { uid, pageId, paintId, timeStamp } of partsOf(drawing, this.acts.drawings(drawing.pageId)))
      this.add({ removes: { uid, pageId, paintId, timeStamp } }, pageId, now);
  }

  undo(paint: Paint): void {
    for (const part of partsOf(paint, this.acts.undoList(paint.pageId))) this.outbox.add(part, "undo");
  }

  /** Requests another page. It appears when the service has notified all members. */
  async goPage(pageId: number): Promise<void> {
    const answer = await this.requests.whiteBoardGo(pageId);
    if (answer?.rescode !== 0) KVToast.show(getLocale("Wb_switch_failed"), { duration: 1 });
  }

  /** The highest number wins, in whatever order the notifies come. */
  turnTo(pageId: number, sequence: number): void {
    if (sequence < this.turned) return;
    this.turned = sequence;
    this.pageId = pageId || 1;
  }

  /** Loads the earlier drawings, and sends saved ones that the service never received. */
  async begin(): Promise<void> {
    const { acts, sessionId } = this;
    const caughtUp = this.catchUp();
    const saved = await WBHistoryUtil.getData(sessionId, acts.ownUid);
    runInAction(() => (this.kept = saved.drawings));
    await caughtUp;
    if (this.end.signal.aborted) return;
    for (const drawing of saved.undoList) {
      if (drawing.uid !== acts.ownUid || acts.isKnown(drawing)) continue;
      acts.takePaintId(drawing.paintId);
      this.outbox.add(drawing, "do");
    }
    runInAction(() => (this.hasHistory = true));
  }

  /** The drawings on the current page. The history appears all at once, when it is complete. */
  get drawings(): readonly Drawing[] {
    const { pageId, acts, kept, hasHistory } = this;
    return hasHistory ? acts.drawings(pageId) : kept.filter((drawing) => drawing.pageId === pageId);
  }

  /** Saves the user's own drawings on the phone, for when he comes back. */
  save(): void {
    if (this.hasHistory) unawaited(WBHistoryUtil.saveData(this.sessionId, this.acts), "TWhiteBoard");
  }

  /** Stops all requests. */
  close(): void {
    this.end.abort();
    runInAction(() => (this.isOver = true));
  }

  private catchUp(): Promise<void> {
    this.catchingUp ??= this.fetchMissing().finally(() => {
      this.catchingUp = undefined;
    });
    return this.catchingUp;
  }

  private async fetchMissing(): Promise<void> {
    const { heard } = this;
    for (let asked = this.askForMissing(), isBehind = true; isBehind; ) {
      const answer = await asked;
      if (!answer) return;
      const { notifyList, lastSequence } = answer;
      heard.addUpTo(Number(notifyList.at(-1)?.sequence ?? lastSequence));
      isBehind = heard.firstMissing <= lastSequence;
      // Request the next notifies while these are drawn.
      if (isBehind) asked = this.askForMissing();
      runInAction(() => {
        for (const notify of notifyList) applyKept(this, notify);
      });
    }
  }

  /** Requests notifies from the first missing one on. Retries until the session ends. */
  private async askForMissing() {
    const { heard, requests, end } = this;
    while (!end.signal.aborted) {
      const answer = await requests.getIntervalNotify(heard.firstMissing === 1 ? 0 : heard.firstMissing, -1);
      if (end.signal.aborted) break;
      if (answer?.rescode === 0) return answer;
      await pause(pauseAfterFailure, end.signal);
    }
    return undefined;
  }

  private async beat(): Promise<void> {
    const before = this.heard.newest;
    const answer = await this.requests.startHearbeat();
    if (!answer || this.end.signal.aborted) return;
    if (answer.rescode === Rescode.SessionNotFound) this.onGone();
    if (answer.rescode !== 0) return;
    const sequence = Number(answer.sequence);
    const { newest, firstMissing } = this.heard;
    if (sequence !== newest) {
      // If the number is lower than before the request, the service itself has gone back, so its page counts.
      if (sequence < before) this.turned = 0;
      this.turnTo(Number(answer.pageId), sequence);
      WBLogger.log(`heartbeat pageId : ${answer.pageId}, newSeq:${sequence},preWbSeq:${newest}`);
    }
    if (firstMissing <= sequence) void this.catchUp();
  }
}
