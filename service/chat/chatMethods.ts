import { randomUUID } from "node:crypto";
import { isReadableName } from "../../protocol/isNickname";
import { KVMessageContentManager } from "../../protocol/KVMessageContentManager";
import { textLimits } from "../../protocol/textLimits";
import { isValueMap, type Value, type ValueMap } from "../../protocol/values";
import { counted } from "../calls/counted";
import { idOf, type Method, type Methods, textOf } from "../calls/Method";
import type { Service } from "../calls/Service";
import { Refusal } from "../ground/results";
import { meetingUrl } from "../meetings/meetingUrl";
import type { Member, Room } from "../rooms/Room";
import { leaveSeat, tellInfo } from "../rooms/seats";
import { isOwnPicture } from "../store/accounts";
import { chatMethod } from "./answers";
import { joinRoom } from "./joinRoom";

const largestContent = 8192;
const longestUuid = 64;

/** For members of the room that the call names. */
function inRoom(answer: (args: ValueMap, room: Room, member: Member, service: Service) => Value | undefined): Method {
  return chatMethod((args, caller) => {
    const { service, connection } = caller;
    if (!connection.identity) throw new Refusal(3640002);
    const seat = service.rooms.seatOf(connection);
    if (!seat || seat.room.number !== idOf(args.chatRoomId)) throw new Refusal(3630002);
    return counted(caller, "words", () => answer(args, seat.room, seat.member, service));
  });
}

export const chatMethods: Methods = {
  init: chatMethod(() => undefined),

  open: chatMethod(({ uid }, { connection }) => {
    if (!connection.identity) throw new Refusal(3640002);
    if (idOf(uid) !== connection.identity.uid) throw new Refusal(3630002);
    connection.chatUid = connection.identity.uid;
    return undefined;
  }),

  close: chatMethod((_, { service: { rooms }, connection }) => {
    connection.chatUid = undefined;
    const seat = rooms.seatOf(connection);
    if (seat) leaveSeat(rooms, seat);
    return undefined;
  }),

  joinChatRoom: chatMethod(({ chatRoomId, extra }, caller) => {
    counted(caller, "words", () => joinRoom(caller, idOf(chatRoomId), extra));
    return undefined;
  }),

  /** The app may leave twice. If it left while offline, it says so when it is back. */
  leaveChatRoom: chatMethod(({ chatRoomId }, { service: { rooms }, connection }) => {
    const seat = rooms.ownSeatIn(idOf(chatRoomId), connection);
    if (seat) leaveSeat(rooms, seat);
    return undefined;
  }),

  fetchMembers: inRoom(({ offset, count }, room) => {
    const start = Number(idOf(offset));
    const members = [...room.members.keys()].slice(start, start + (Number(idOf(count)) || 100));
    return members.map((uid) => ({ id: Number(uid) }));
  }),

  fetchOnlineUserInfoList: inRoom((_, room) =>
    [...room.members.values()].map(({ uid, info }) => ({ user: { id: Number(uid) }, info: { ...info } })),
  ),

  fetchBasicInfoInChatRoom: inRoom((_, room) => ({ name: room.meeting.title, appExtra: appExtra(room) })),

  setUserInfoInChatRoom: inRoom(({ infos }, room, member, { isForbidden, settings }) => {
    const { nick, photo } = isValueMap(infos) ? infos : {};
    if (typeof nick === "string" && nick !== member.info.nick) {
      if (!isReadableName(nick)) throw new Refusal(3600001);
      if (isForbidden(nick)) throw new Refusal(3640010);
      member.info.nick = nick;
    }
    // Guests have no picture, and one of another website must not block the name.
    if (typeof photo === "string" && !member.guest && isOwnPicture(settings, photo)) member.info.photo = photo;
    tellInfo(room, member);
    return undefined;
  }),

  sendMessage: (args, caller) => {
    const { receiver } = args;
    return sendLine({ ...args, chatRoomId: (isValueMap(receiver) && receiver.id) || null }, caller);
  },
};

/** Sends a line to the whole room, or to the member whom its content names. The sender is the connection's user. */
const sendLine = inRoom(({ uuid: given, chatContent }, room, sender, { isForbidden }) => {
  const uuid = textOf(given) || randomUUID();
  // Sent again after a lost answer: the others have this line already.
  if (room.lastLines.get(sender.uid) === uuid) return uuid;
  if (uuid.length > longestUuid) throw new Refusal(3600001);
  if (!isValueMap(chatContent) || Buffer.byteLength(JSON.stringify(chatContent)) > largestContent)
    throw new Refusal(3600001);
  const text = KVMessageContentManager.parseContent(textOf(chatContent.content)) ?? "";
  if (text.trim().length > textLimits.chatText) throw new Refusal(3600001);
  if (isForbidden(text)) throw new Refusal(3640011);
  const target = { id: Number(room.number), type: "ChatRoom" };
  const message = {
    uuid,
    sender: { id: Number(sender.uid), type: "User" },
    receiver: target,
    target,
    timestamp: Date.now(),
    state: 3,
    chatContent,
  };
  const reader = isValueMap(chatContent.user) ? { only: idOf(chatContent.user.id) } : { except: sender.uid };
  room.tell({ kind: "chat", ...reader }, "portix_chatto_event", {
    broadcastName: "portix_chatto_ChatService_messageListener_event",
    methodName: "afterReceivingMessage",
    broadcastData: message,
  });
  room.lastLines.set(sender.uid, uuid);
  return uuid;
});

function appExtra(room: Room): string {
  const { ground, meeting } = room;
  return JSON.stringify({ FAuthority: String(meeting.rights), MeetingUrl: meetingUrl(ground.settings, meeting) });
}
