import { screenUid } from "../../protocol/uids";
import { endWhiteboard } from "./notify";
import type { Room } from "./Room";
import { endStream } from "./streams";

/** Ends a member's share, with the whiteboard's session or the screen's stream. */
export function endShareOf(room: Room, uid: string): void {
  if (room.share?.uid !== uid) return;
  room.share = undefined;
  room.pushShareEnd(uid);
  if (room.whiteboard?.creator === uid) endWhiteboard(room);
  endStream(room, screenUid(uid), "quit");
}
