import { VmtgMtgmgrUpdateMeetingShareStatusSchema } from "../../protocol/generated/broadcast_pb";
import { endStream } from "../media/streams";
import { endWhiteboard } from "../whiteboard/notify";
import type { Room } from "./Room";
import { screenUid } from "./rights";

/** Ends what somebody shares, with the whiteboard's session or the screen's stream. Tells whether there was anything. */
export function endShareOf(room: Room, uid: string): boolean {
  if (room.share?.uid !== uid) return false;
  room.share = undefined;
  room.save({ sharer: "0" });
  const ended = { uid, meetingid: room.number, operType: 1, memberFStatus: 0 };
  room.push(VmtgMtgmgrUpdateMeetingShareStatusSchema, ended);
  if (room.whiteboard?.creator === uid) endWhiteboard(room);
  endStream(room, screenUid(uid), "quit");
  return true;
}
