import { makeAutoObservable } from "mobx";
import { whiteboardLimits } from "../../../protocol/whiteboardLimits";
import { unawaited } from "../../core/log/KVLogger";
import { KVMeetingReport } from "../../core/reports/KVMeetingReport";
import { KVMetricsReporter } from "../../core/reports/KVMetricsReporter";
import { signedIn } from "../../core/signedIn";
import { pause } from "../../platform/pause";
import {
  everyWhiteBoardPush,
  type KVWhiteBoardEvents,
  type WhiteBoardNotify,
} from "../../requests/KVBroadcastDispatcher";
import { WBLogger } from "../board/WBLogger";
import { BoardSession } from "./BoardSession";
import { KVWBRequestModel, type SessionRequests } from "./KVWBRequestModel";
import { WBHistoryUtil } from "./WBHistoryUtil";

const tag = "TWhiteBoard";
const { lastPage } = whiteboardLimits;

/** How long a viewer waits before he tries again: without an answer, and after a refusal. */
const pauseWithoutAnswer = 2_000;
const pauseAfterRefusal = 10_000;

/** The whiteboard of an open room, across all its sessions. */
export class RoomWhiteboard {
  /** The session on the board. Undefined while no member shares the whiteboard. */
  session: BoardSession | undefined;
  readonly pushes: KVWhiteBoardEvents = everyWhiteBoardPush((notify) => this.hear(notify));

  /** Aborted when the share ends or another one starts, so that late answers are ignored. */
  private share = new AbortController();
  /** Ends a viewer's wait when a session is ready. */
  private wake = () => {};

  constructor(private readonly room: { readonly roomId: string; readonly mayDraw: boolean }) {
    makeAutoObservable(this, {}, { name: "RoomWhiteboard", deep: false });
  }

  get mayDraw(): boolean {
    return this.room.mayDraw;
  }

  /** Starts the user's own share. Returns whether its board is ready; if not, the session is ended again. */
  async create(): Promise<boolean> {
    const signal = this.begin();
    const { roomId } = this.room;
    const created = await KVWBRequestModel.createWhiteBoard(roomId);
    if (created) KVMetricsReporter.reportShareWhiteboardResult(created.rescode);
    if (created?.rescode !== 0 || created.sessionId === "0") return false;
    const requests = KVWBRequestModel.of({ roomId, sessionId: created.sessionId });
    const isReady = !signal.aborted && (await prepare(requests));
    if (!isReady || signal.aborted) {
      void requests.endWhiteBoard();
      return false;
    }
    this.open(created.sessionId, created.compereHeartBeatInterval);
    KVMeetingReport.reportWbClick(1, { status: 1 });
    return true;
  }

  /**
   * Joins another member's share, or the user's own after a reload. Returns true when its board is ready, false if the
   * share ends first.
   */
  join(): Promise<boolean> {
    return this.enter(this.begin());
  }

  /** Called when the share is over, or when its owner stops it. `isOwn`: this ends the board for everybody. */
  end(isOwn = false): void {
    const { session } = this;
    this.close(isOwn);
    if (session) unawaited(WBHistoryUtil.removeSavedData(session.sessionId), tag);
  }

  /** Called when the room closes. The board goes on for the others. */
  leave(): void {
    this.session?.save();
    this.close();
  }

  private begin(): AbortSignal {
    this.close();
    this.share = new AbortController();
    return this.share.signal;
  }

  private async enter(signal: AbortSignal): Promise<boolean> {
    const { roomId } = this.room;
    while (!signal.aborted) {
      const waking = new AbortController();
      this.wake = () => waking.abort();
      const login = await KVWBRequestModel.loginWhiteBoard(roomId);
      const { sessionId = "0", heartBeatInterval = 0n } = login?.rescode === 0 ? login : {};
      const running =
        sessionId === "0" || signal.aborted
          ? undefined
          : await KVWBRequestModel.of({ roomId, sessionId }).getWhiteBoardSession();
      if (signal.aborted) break;
      if (running?.rescode === 0) {
        this.open(sessionId, heartBeatInterval).turnTo(Number(running.actviePageId), Number(running.sequence));
        return true;
      }
      await pause(login ? pauseAfterRefusal : pauseWithoutAnswer, signal, waking.signal);
    }
    return false;
  }

  private open(sessionId: string, heartbeatInterval: bigint): BoardSession {
    this.session?.close();
    const session = new BoardSession(this.room.roomId, sessionId, Number(heartbeatInterval), () => this.enterAnew());
    this.show(session);
    unawaited(session.begin(), tag);
    return session;
  }

  /** Joins the sharer's new session within the same share. */
  private enterAnew(): void {
    this.session?.close();
    void this.enter(this.share.signal);
  }

  private hear(notify: WhiteBoardNotify): void {
    const { session } = this;
    if (notify.sessionId === session?.sessionId) session.hear(notify);
    else if (notify.$typeName === "broadcast.WhiteBoardAddPageNotify" && Number(notify.pageId) === lastPage) {
      if (notify.uid === signedIn.uid) return;
      if (session && !session.isOver) this.enterAnew();
      else this.wake();
    }
  }

  private close(isOwn = false): void {
    this.share.abort();
    const { session } = this;
    this.show(undefined);
    if (!session) return;
    session.close();
    void leaveSession(session, isOwn);
  }

  private show(session: BoardSession | undefined): void {
    this.session = session;
  }
}

/** Adds the pages and turns to the first one. The service takes requests in their order, so none waits for an answer. */
async function prepare(requests: SessionRequests): Promise<boolean> {
  const pages = Array.from({ length: lastPage }, (_, index) => requests.addPage(index + 1));
  const answers = await Promise.all([...pages, requests.getWhiteBoardSession(), requests.whiteBoardGo(1)]);
  return answers.every((answer) => answer?.rescode === 0);
}

async function leaveSession({ roomId, sessionId }: BoardSession, isOwn: boolean): Promise<void> {
  const requests = KVWBRequestModel.of({ roomId, sessionId });
  const answer = await (isOwn ? requests.endWhiteBoard() : requests.logoutWhiteBoard());
  const isDone = answer?.rescode === 0;
  if (!isDone) WBLogger.log(`end whiteboard fail rescode : ${answer?.rescode ?? "no answer"}`);
  if (!isOwn) return;
  if (isDone) KVMeetingReport.reportWbClick(1, { status: 2 });
  else KVMeetingReport.reportWbClick(2, { status: 2, ...(answer && { code: answer.rescode }) });
}
