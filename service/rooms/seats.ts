import { VmtgMtgmgrUpdateMeetingHostSchema } from "../../protocol/generated/broadcast_pb";
import { findAccount } from "../store/accounts";
import { beginStay } from "../store/attendance";
import { endRemoval } from "../store/meetings";
import type { Connection, Identity } from "./Connection";
import { type Member, memberEvent, type Room } from "./Room";
import type { Rooms, Seat } from "./Rooms";
import {
  answerRequest,
  audio,
  comesAsHost,
  giveRights,
  hasRoomFor,
  hostRights,
  pushRights,
  pushShareRights,
  rightsAtEntry,
  video,
} from "./rights";
import { endShareOf, endShareOfPage, giveBoard } from "./share";
import { endStreamsOf } from "./streams";

/** Gives an admitted user a seat, or the one that he already has. */
export function takeSeat(
  rooms: Rooms,
  room: Room,
  connection: Connection,
  identity: Identity,
  deviceType: string,
): Member {
  const former = rooms.seatOf(connection);
  if (former && former.room !== room) leaveSeat(rooms, former);

  const member = room.members.get(identity.uid);
  if (!member) return newSeat(rooms, room, connection, identity, deviceType);
  if (member.connection !== connection) takeOver(rooms, { room, member }, connection);
  member.deviceType = deviceType;
  return member;
}

function newSeat(rooms: Rooms, room: Room, connection: Connection, identity: Identity, deviceType: string): Member {
  const { uid } = identity;
  const isHost = comesAsHost(room, uid);
  const joined = Date.now();
  // Stored first: if the disk is full, this throws before there is a member whom the others do not see.
  endRemoval(room.ground.store, room.number, uid, identity.guest ? identity.device : "");
  beginStay(room.ground.store, room.number, uid, joined);
  const member = addMember(room, { ...identity, deviceType, joined });
  room.missing.delete(uid);
  room.newcomers.delete(uid);
  rooms.give({ room, member }, connection);

  const others = { except: uid };
  room.memberEvent("didJoinMembers", { members: [{ id: Number(uid) }] }, others);
  tellInfo(room, member);
  if (isHost && room.host !== member) makeHost(room, member);
  if (room.whiteboard?.creator === uid) giveBoard(room);
  return member;
}

/** Adds a member to the room, with the rights that he has from the start. */
export function addMember(
  room: Room,
  { uid, guest, device, deviceType, joined }: Pick<Member, "uid" | "guest" | "device" | "deviceType" | "joined">,
): Member {
  const member: Member = {
    uid,
    guest,
    device,
    deviceType,
    joined,
    connection: undefined,
    patience: undefined,
    info: profileInfo(room, uid),
    rights: 0,
    requests: 0,
    streams: new Map(),
    hears: { chat: room.events.last },
  };
  giveRights(room, member, uid === room.meeting.host ? hostRights : rightsAtEntry(room, uid));
  room.members.set(uid, member);
  return member;
}

function profileInfo({ ground }: Room, uid: string): Member["info"] {
  const account = findAccount(ground.store, uid);
  return account ? { nick: account.nick, ...(account.images ? { photo: account.images } : {}) } : {};
}

/** Tells the others a member's name and picture. */
export function tellInfo(room: Room, { uid, info }: Member): void {
  if (Object.keys(info).length === 0) return;
  room.memberEvent("didUserInfoSet", { user: { id: Number(uid) }, infos: { ...info } }, { except: uid });
}

/** Gives the seat to another page of the same user: a second tab, or the same one after a reload. */
function takeOver(rooms: Rooms, seat: Seat, connection: Connection): void {
  const { room, member } = seat;
  const older = member.connection;
  endShareOfPage(room, member.uid);
  endStreamsOf(room, member, "dropped");
  rooms.give(seat, connection);
  delete member.hears.push;
  member.hears.chat = room.events.last;
  const why = { code: 3630002, reason: "" };
  older?.send({ ch: "portix_chatto_event", d: memberEvent(room.number, "didChatRoomMemberOffline", why) });
}

/** The member has chosen to leave, and gets no more events. */
export function leaveSeat(rooms: Rooms, seat: Seat): void {
  const { room, member } = seat;
  rooms.takeBack(member);
  freeSeat(rooms, seat, "quit", () => room.tellLeave(member.uid));
}

/** Ends a member's share, his streams and then his presence: the others' lists need this order. */
export function freeSeat(rooms: Rooms, { room, member }: Seat, reason: "quit" | "dropped", farewell: () => void): void {
  const wasHost = room.host === member;
  member.patience?.();
  if (room.share?.uid === member.uid) giveBoard(room, member);
  endShareOf(room, member.uid);
  endStreamsOf(room, member, reason);
  farewell();
  room.members.delete(member.uid);
  // The apps do the same. If he comes back, the host has to arrange him again.
  room.layout = room.layout.filter((uid) => uid !== member.uid);
  rooms.takeBack(member);
  room.noteLeave(member.uid);
  rooms.closeIfEmpty(room);
  if (wasHost) passHostOn(room);
}

/** After the host has left, the organiser becomes the host, if he is inside. Otherwise nobody could answer requests. */
function passHostOn(room: Room): void {
  const organiser = room.members.get(room.meeting.organiser);
  if (organiser) makeHost(room, organiser);
  else for (const member of room.members.values()) grantRequests(room, member);
}

function grantRequests(room: Room, member: Member): void {
  for (const right of [audio, video]) {
    if (member.requests & right && hasRoomFor(room, right)) answerRequest(room, member, right, true);
  }
}

export function makeHost(room: Room, member: Member): void {
  room.save({ host: member.uid });
  giveRights(room, member, hostRights);
  room.push(VmtgMtgmgrUpdateMeetingHostSchema, { meetingid: room.number, member: member.uid });
  pushRights(room, member);
  pushShareRights(room, member);
}
