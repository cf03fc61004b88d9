import { create, type DescMessage, type MessageInitShape, toBinary } from "@bufbuild/protobuf";
import { WhiteBoardEndSessionNotifySchema } from "../../protocol/generated/broadcast_pb";
import { NotifySchema } from "../../protocol/generated/whiteboard_pb";
import type { Room } from "./Room";
import type { Whiteboard } from "./Whiteboard";

/** Gives an action of the whiteboard its number, keeps it for those who come later, and tells everybody. */
export function notify<Message extends DescMessage>(
  room: Room,
  board: Whiteboard,
  message: Message,
  fields: MessageInitShape<Message>,
): void {
  const sequence = BigInt(board.notifies.length + 1);
  const common = { roomId: room.number, sessionId: board.id, sequence };
  const notifyData = toBinary(message, create(message, { ...fields, ...common } as MessageInitShape<Message>));
  board.notifies.push(create(NotifySchema, { sequence, notifyName: message.name, notifyData }));
  room.pushBytes("kestova_whiteboard", message.name, notifyData);
}

/** Ends the session for everybody. Without a running one nothing happens. */
export function endWhiteboard(room: Room, msgSec = BigInt(Date.now())): void {
  const board = room.whiteboard;
  if (!board) return;
  room.whiteboard = undefined;
  notify(room, board, WhiteBoardEndSessionNotifySchema, { uid: board.creator, msgSec });
}
