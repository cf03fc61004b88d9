import {
  create,
  type DescMessage,
  fromBinary,
  isMessage,
  type Message,
  type MessageInitShape,
  toBinary,
} from "@bufbuild/protobuf";
import {
  file_broadcast,
  WhiteBoardCreateSessionNotifySchema,
  WhiteBoardEndSessionNotifySchema,
} from "../../protocol/generated/broadcast_pb";
import { NotifySchema } from "../../protocol/generated/whiteboard_pb";
import type { Room } from "./Room";
import { Whiteboard } from "./Whiteboard";

/** Gives an action of the whiteboard its number, stores it for later members, and tells everybody. */
export function notify<Told extends DescMessage>(
  room: Room,
  board: Whiteboard,
  message: Told,
  fields: MessageInitShape<Told>,
): void {
  const sequence = BigInt(board.notifies.length + 1);
  const common = { roomId: room.number, sessionId: board.id, sequence };
  const told: Message = create(message, { ...fields, ...common } as MessageInitShape<Told>);
  const notifyData = toBinary<DescMessage>(message, told);
  const kept = create(NotifySchema, { sequence, notifyName: message.name, notifyData });
  // Stored first, since apps do not send an acknowledged action again.
  if (room.whiteboard === board) room.boardFile.add(kept);
  board.add(kept, told);
  room.pushBytes("kestova_whiteboard", message.name, notifyData);
}

/** Begins a session. It replaces a running one. */
export function beginWhiteboard(room: Room, uid: string, msgSec: bigint): Whiteboard {
  const former = Number(room.whiteboard?.id ?? 0);
  const board = new Whiteboard(uid, String(Math.max(Date.now(), former + 1)));
  room.boardFile.begin();
  room.whiteboard = board;
  notify(room, board, WhiteBoardCreateSessionNotifySchema, { uid, msgSec });
  return board;
}

/** Ends the session for everybody, if one is running. */
export function endWhiteboard(room: Room, uid: string, msgSec = BigInt(Date.now())): void {
  const board = room.whiteboard;
  if (!board) return;
  room.whiteboard = undefined;
  room.boardFile.remove();
  notify(room, board, WhiteBoardEndSessionNotifySchema, { uid, msgSec });
}

/** Restores the running session after a restart of the service. */
export function restoreWhiteboard(room: Room): void {
  for (const kept of room.boardFile.read()) {
    const schema = file_broadcast.messages.find(({ name }) => name === kept.notifyName) as DescMessage;
    const told = fromBinary(schema, kept.notifyData);
    if (isMessage(told, WhiteBoardCreateSessionNotifySchema))
      room.whiteboard = new Whiteboard(told.uid, told.sessionId);
    room.whiteboard?.add(kept, told);
  }
}
