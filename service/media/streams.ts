import type { ValueMap } from "../../protocol/values";
import type { Member, Room } from "../rooms/Room";
import { realUid } from "../rooms/rights";

const offlineReason = { quit: 0, dropped: 1 };

/** Tells the owners of all streams but this one's. Media events are not kept for those who are cut off. */
export function tellOthers(room: Room, stream: string, broadcastName: string, broadcastData: ValueMap): void {
  const owner = realUid(stream);
  for (const { uid, streams, connection } of room.members.values()) {
    if (uid !== owner && streams.size > 0) connection?.send({ ch: "media", d: { broadcastName, broadcastData } });
  }
}

export function endStream(room: Room, stream: string, reason: keyof typeof offlineReason): void {
  if (room.members.get(realUid(stream))?.streams.delete(stream)) {
    tellOthers(room, stream, "left", { uid: stream, reason: offlineReason[reason] });
  }
}

export function endStreamsOf(room: Room, { streams }: Member, reason: keyof typeof offlineReason): void {
  for (const stream of [...streams.keys()]) endStream(room, stream, reason);
}
