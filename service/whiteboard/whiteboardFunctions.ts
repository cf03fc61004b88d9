import { WhiteBoardService } from "../../protocol/catalogue";
import {
  WhiteBoardAddPageNotifySchema,
  WhiteBoardGoPageNotifySchema,
  WhiteBoardPaintNotifySchema,
  WhiteBoardUndoPaintNotifySchema,
} from "../../protocol/generated/broadcast_pb";
import { MemberStatusFlag } from "../../protocol/generated/global_pb";
import { whiteboardLimits } from "../../protocol/whiteboardLimits";
import { type Answered, checkLength, forMembers, forSignedIn } from "../calls/define";
import type { Service } from "../calls/Service";
import { Refusal } from "../ground/results";
import { beginWhiteboard, endWhiteboard, notify } from "../rooms/notify";
import type { Member, Room } from "../rooms/Room";
import type { Whiteboard } from "../rooms/Whiteboard";

/** Seconds. */
const heartbeatInterval = 10n;
const lastPage = BigInt(whiteboardLimits.lastPage);
/** In bytes: all events of an organiser's boards together, which stay in memory until their sessions end. */
const largestSessions = 100_000_000;
/** In bytes: what turning the page counts besides, since everybody's page then draws everything anew. */
const pageTurn = 20_000;

function runningBoard(room: Room, sessionId: string): Whiteboard {
  if (room.whiteboard?.id !== sessionId) throw new Refusal(3660011);
  return room.whiteboard;
}

function checkMayDraw({ rights }: Member): void {
  if (!(rights & MemberStatusFlag.MFWhiteboard)) throw new Refusal(3660001);
}

function checkPage({ pages }: Whiteboard, pageId: bigint): void {
  if (!pages.has(pageId)) throw new Refusal(3660031);
}

function checkSize({ service, room }: { service: Service; room: Room }, more = 0): void {
  if (service.rooms.boardsOf(room.meeting.organiser) + more > largestSessions) throw new Refusal(3660023);
}

const createSession = forMembers(WhiteBoardService.vmtgWhiteBoardCreateSession, ({ msgSec }, { room, member, uid }) => {
  checkMayDraw(member);
  if (room.share?.uid !== uid || room.share.kind !== MemberStatusFlag.MFWhiteboard)
    throw new Refusal(room.whiteboard ? 3660010 : 3660001);
  const board = beginWhiteboard(room, uid, msgSec);
  return { sessionId: board.id, compereHeartBeatInterval: heartbeatInterval };
});

const addPage = forMembers(WhiteBoardService.vmtgWhiteBoardAddPage, (request, { room, uid }) => {
  const { sessionId, pageId, pageDesc, msgSec } = request;
  const board = runningBoard(room, sessionId);
  if (room.share?.uid !== uid) throw new Refusal(3660001);
  if (pageId < 1n || pageId > lastPage) throw new Refusal(3660022);
  if (board.pages.has(pageId)) throw new Refusal(3660030);
  checkLength(pageDesc);
  notify(room, board, WhiteBoardAddPageNotifySchema, { uid, msgSec, pageId, pageDesc });
  return {};
});

const login = forMembers(WhiteBoardService.vmtgWhiteBoardLogin, (_, { room: { whiteboard } }) => {
  // Viewers are told of the share before its session is ready.
  if (!whiteboard?.isReady) throw new Refusal(3660011);
  return { sessionId: whiteboard.id, heartBeatInterval: heartbeatInterval };
});

const getSession = forMembers(WhiteBoardService.vmtgWhiteBoardGetSession, ({ sessionId }, { room: { whiteboard } }) => {
  // The client continues with the session in the answer, even if the answer is a refusal.
  if (whiteboard?.id !== sessionId) throw new Refusal(3660011, whiteboard && { sessionId: whiteboard.id });
  return { sessionId, actviePageId: whiteboard.activePage, sequence: whiteboard.sequence };
});

const heartbeat = forMembers(WhiteBoardService.vmtgWhiteBoardHeartbeat, ({ sessionId }, { room }) => {
  const { activePage, sequence } = runningBoard(room, sessionId);
  return { sessionId, pageId: activePage, sequence };
});

const goPage = forMembers(WhiteBoardService.vmtgWhiteBoardGoPage, (request, { service, room, member, uid }) => {
  const { sessionId, pageId, msgSec } = request;
  const board = runningBoard(room, sessionId);
  checkMayDraw(member);
  checkPage(board, pageId);
  checkSize({ service, room });
  notify(room, board, WhiteBoardGoPageNotifySchema, { uid, msgSec, pageId });
  service.mayAdd.strokes.count(uid, pageTurn);
  return {};
});

const paint = forMembers(WhiteBoardService.vmtgWhiteBoardPaint, (request, { service, room, member, uid }) => {
  const { sessionId, pageId, msgSec, data } = request;
  const board = runningBoard(room, sessionId);
  checkMayDraw(member);
  checkPage(board, pageId);
  if (!data) throw new Refusal(3600001);
  const { paintId, paintStream, timeStamp } = data;
  if (paintStream.length > whiteboardLimits.largestPaint) throw new Refusal(3660023);
  checkSize({ service, room }, paintStream.length);
  notify(room, board, WhiteBoardPaintNotifySchema, { uid, msgSec, pageId, paintId, paintStream, timeStamp });
  return { sessionId, pageId };
});

const undoPaint = forMembers(WhiteBoardService.vmtgWhiteBoardUndoPaint, (request, { service, room, member, uid }) => {
  const { sessionId, pageId, msgSec, paintId } = request;
  const board = runningBoard(room, sessionId);
  checkMayDraw(member);
  if (!board.hasPaint(uid, pageId, paintId)) throw new Refusal(3660032);
  checkSize({ service, room });
  notify(room, board, WhiteBoardUndoPaintNotifySchema, { uid, msgSec, pageId, paintId });
  return { sessionId, pageId };
});

const catchUp = forMembers(WhiteBoardService.vmtgWhiteBoardGetIntervalNotify, (request, { room }) =>
  runningBoard(room, request.sessionId).between(request.beginSeq, request.endSeq),
);

/** The app may send this after it has left, or twice: there is nothing left to end then. */
const endSession = forSignedIn(WhiteBoardService.vmtgWhiteBoardEndSession, (request, { service, connection, uid }) => {
  const { sessionId, roomId, msgSec } = request;
  const room = service.rooms.seatOf(connection)?.room;
  if (room?.number === roomId && room.whiteboard?.id === sessionId) {
    if (room.share?.uid !== uid) throw new Refusal(3660001);
    endWhiteboard(room, uid, msgSec);
  }
  return { sessionId };
});

/** Does nothing, since there is no list of viewers. */
const logout = forSignedIn(WhiteBoardService.vmtgWhiteBoardLoginOut, () => ({}));

export const whiteboard: Answered[] = [
  createSession,
  addPage,
  login,
  getSession,
  heartbeat,
  goPage,
  paint,
  undoPaint,
  catchUp,
  endSession,
  logout,
];
