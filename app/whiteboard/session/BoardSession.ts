import { makeAutoObservable, runInAction } from "mobx";
import { Rescode } from "../../../protocol/generated/global_pb";
import { KVToast } from "../../core/KVToast";
import { unawaited } from "../../core/log/KVLogger";
import { signedIn } from "../../core/signedIn";
import { getLocale } from "../../core/texts/KVLocale";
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
import { pause } from "./pause";
import { WBHistoryUtil } from "./WBHistoryUtil";

/** Bytes. The service takes no larger paint. */
const largestPaint = 256 * 1024;
const pauseAfterFailure = 2_000;

/** One running session of a room's whiteboard, as the user sees it and takes part in it. */
export class BoardSession {
  readonly acts = new BoardActs(signedIn.uid);
  /** The page that everybody sees, 1 to 5. */
  pageId = 1;
  /** Everything that was drawn before has come. Until then nobody draws here. */
  hasHistory = false;
  /** The service knows the session no more. What was drawn stays until another one takes its place. */
  isOver = false;

  private readonly requests: SessionRequests;
  private readonly heard = new HeardNumbers();
  private readonly outbox: Outbox;
  private readonly end = new AbortController();
  /** The number of the notify that turned the page last. */
  private turned = 0;
  private catchingUp: Promise<void> | undefined;
  /** The user's own drawings as the phone has kept them. They show until the history has come. */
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

  /** Whether the user can draw here, if he may. */
  get isReady(): boolean {
    return this.hasHistory && !this.isOver;
  }

  /** A push of the servers that belongs to this session. */
  hear(notify: WhiteBoardNotify): void {
    this.heard.add(Number(notify.sequence));
    applyNotify(this, notify);
    if (this.heard.firstMissing <= this.heard.newest) void this.catchUp();
  }

  /** Draws, writes or removes, on this board at once and on all others as soon as the service has it. */
  add(content: Content, pageId: number): void {
    const { acts } = this;
    const paint = { uid: acts.ownUid, pageId, paintId: acts.nextPaintId(), timeStamp: Date.now(), content };
    if (writePaintStream(content).length > largestPaint)
      KVToast.show(KVCodeConvertMsgHelper.codeToMessage(Rescode.BeyondMaxPaintLimit, ""));
    else this.outbox.add(paint, "do");
  }

  remove({ uid, pageId, paintId, timeStamp }: Drawing): void {
    this.add({ removes: { uid, pageId, paintId, timeStamp } }, pageId);
  }

  undo(paint: Paint): void {
    this.outbox.add(paint, "undo");
  }

  /** Asks for another page. It shows when the service has told everybody. */
  async goPage(pageId: number): Promise<void> {
    const answer = await this.requests.whiteBoardGo(pageId);
    if (answer?.rescode !== 0) KVToast.show(getLocale("Wb_switch_failed"), { duration: 1 });
  }

  /** The highest number counts, in whatever order they come. */
  turnTo(pageId: number, sequence: number): void {
    if (sequence < this.turned) return;
    this.turned = sequence;
    this.pageId = pageId || 1;
  }

  /** Brings in what was drawn before, also what the service has never heard of. */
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

  /** What lies on the page that everybody sees. The history shows at once, when all of it has come. */
  get drawings(): readonly Drawing[] {
    const { pageId, acts, kept, hasHistory } = this;
    return hasHistory ? acts.drawings(pageId) : kept.filter((drawing) => drawing.pageId === pageId);
  }

  /** Keeps the user's own part on the phone, for when he comes back. */
  save(): void {
    if (this.hasHistory) unawaited(WBHistoryUtil.saveData(this.sessionId, this.acts), "TWhiteBoard");
  }

  /** Nothing more is asked or sent. */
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
      // The service looks up the next ones while these are drawn.
      if (isBehind) asked = this.askForMissing();
      runInAction(() => {
        for (const notify of notifyList) applyKept(this, notify);
      });
    }
  }

  /** From the first missing notify on, as many as one answer carries. Gives up only when the session ends. */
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
      // A push may have overtaken the answer. Only when the service itself has gone back does its page count.
      if (sequence < before) this.turned = 0;
      this.turnTo(Number(answer.pageId), sequence);
      WBLogger.log(`heartbeat pageId : ${answer.pageId}, newSeq:${sequence},preWbSeq:${newest}`);
    }
    if (firstMissing <= sequence) void this.catchUp();
  }
}
