import { MemberStatusFlag } from "../../protocol/generated/global_pb";
import { isScreenUid, realUid } from "../../protocol/uids";
import type { ValueMap } from "../../protocol/values";
import { frameBytes } from "./Connection";
import type { Member, Room, Stream } from "./Room";
import type { Seat } from "./Rooms";

const offlineReason = { quit: 0, dropped: 1 };

/** The streams of everybody else in the room, as they are now. */
export function streamsBeside({ room, member }: Seat): ValueMap[] {
  const others = [...room.members.values()].filter((other) => other !== member);
  return others.flatMap(({ streams }) => [...streams].map(([uid, state]) => ({ uid, ...state })));
}

/** Tells the owners of all other streams. A member who is cut off gets the state when he is back. */
function tellOthers(room: Room, stream: string, broadcastName: string, broadcastData: ValueMap): void {
  const owner = realUid(stream);
  const frame = frameBytes({ ch: "media", d: { broadcastName, broadcastData } });
  for (const { uid, streams, connection } of room.members.values()) {
    if (uid !== owner && streams.size > 0) connection?.send(frame);
  }
}

export function addStream(room: Room, member: Member, uid: string): void {
  endStream(room, uid, "dropped");
  member.streams.set(uid, { audio: false, video: false, width: 0, height: 0, rotation: 0 });
  tellOthers(room, uid, "joined", { uid });
  room.media?.follow();
}

/** Stores the state of a stream, limited by its owner's rights, and tells the others. */
export function changeStream(room: Room, member: Member, uid: string, state: Stream): void {
  const kept = isScreenUid(uid) ? state : allowed(state, member.rights);
  member.streams.set(uid, kept);
  tellOthers(room, uid, "state", { uid, ...kept });
  room.media?.follow();
}

/** What a member may send. */
export function allowedOf(rights: number): { audio: boolean; video: boolean } {
  const { MFAudio, MFVideo } = MemberStatusFlag;
  return { audio: (rights & MFAudio) !== 0, video: (rights & MFVideo) !== 0 };
}

function allowed(state: Stream, rights: number): Stream {
  const { audio, video } = allowedOf(rights);
  return { ...state, audio: state.audio && audio, video: state.video && video };
}

/** Mutes a member's stream if he has lost the right, whatever his browser sends. */
export function silence(room: Room, member: Member): void {
  room.media?.follow();
  const stream = member.streams.get(member.uid);
  if (!stream) return;
  const kept = allowed(stream, member.rights);
  if (kept.audio !== stream.audio || kept.video !== stream.video) changeStream(room, member, member.uid, kept);
}

export function endStream(room: Room, uid: string, reason: keyof typeof offlineReason): void {
  if (room.members.get(realUid(uid))?.streams.delete(uid)) {
    room.media?.end(uid);
    tellOthers(room, uid, "left", { uid, reason: offlineReason[reason] });
  }
}

export function endStreamsOf(room: Room, { streams }: Member, reason: keyof typeof offlineReason): void {
  for (const uid of [...streams.keys()]) endStream(room, uid, reason);
}
