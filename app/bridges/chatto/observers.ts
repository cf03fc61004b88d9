import { isValueMap } from "../../../protocol/values";
import type { EventReaders } from "../wire/hearEvents";
import { asId, asList, asMap, asNumber, asText, memberOf, orNone, type Reader, UnreadableError } from "../wire/readers";
import type { Message } from "./messages";

/** Events of a chat room. An observer has only the methods that it needs. Members are given by uid. */
export interface ChatRoomMemberObserver {
  didJoinMembers?(chatRoomId: string, members: readonly string[]): void;
  didChatRoomMemberLeave?(chatRoomId: string, members: readonly string[]): void;
  didKickMembers?(
    chatRoomId: string,
    members: readonly string[],
    operatorUser: string | undefined,
    reason: string,
    type: number,
  ): void;
  didUserInfoSet?(chatRoomId: string, user: string, infos: UserInfos): void;
  didUserInfoDeleted?(chatRoomId: string, user: string, infos: UserInfos): void;
  /** The user has lost his place in the room. The code says why, if that is known, and `reason` is a text for him. */
  didChatRoomMemberOffline?(chatRoomId: string, code: number | undefined, reason: string | undefined): void;
  didChangeMemberCount?(chatRoomId: string, count: number): void;
}

/** The details that a member has set for a room: "nick" and "photo". */
export type UserInfos = Readonly<Record<string, string>>;

export enum ChannelState {
  Disconnected = 0,
  Connecting = 1,
  Connected = 2,
}

export interface ChannelStateObserver {
  onUpdateChannelState?(fromState: ChannelState, toState: ChannelState): void;
}

export interface ChatMessageListener {
  beforeSendingMessage?(message: Message): void;
  afterSendingMessage?(message: Message): void;
  beforeReceivingMessage?(message: Message): void;
  afterReceivingMessage?(message: Message): void;
}

/** The id in each {id} of a list. */
export const asUsers: Reader<string[]> = (value) =>
  asList(value ?? [])
    .filter(isValueMap)
    .map(({ id }) => asId(id));

export const asUserInfos: Reader<UserInfos> = (value) =>
  Object.fromEntries(Object.entries(asMap(value)).map(([key, info]) => [key, asText(info)]));

const asUser: Reader<string> = (value) => asId(asMap(value).id);

const asChannelState: Reader<ChannelState> = (value) => {
  const state = memberOf(ChannelState, value);
  if (state === undefined) throw new UnreadableError("A state", value);
  return state;
};

export const memberEvents: EventReaders<ChatRoomMemberObserver> = {
  didJoinMembers: ({ chatRoomId, members }) => [asId(chatRoomId), asUsers(members)],
  didChatRoomMemberLeave: ({ chatRoomId, members }) => [asId(chatRoomId), asUsers(members)],
  didKickMembers: ({ chatRoomId, members, operatorUser, reason, type }) => [
    asId(chatRoomId),
    asUsers(members),
    orNone(asUser)(operatorUser),
    asText(reason),
    asNumber(type),
  ],
  didUserInfoSet: ({ chatRoomId, user, infos }) => [asId(chatRoomId), asUser(user), asUserInfos(infos)],
  didUserInfoDeleted: ({ chatRoomId, user, infos }) => [asId(chatRoomId), asUser(user), asUserInfos(infos)],
  didChatRoomMemberOffline: ({ chatRoomId, code, reason }) => [
    asId(chatRoomId),
    orNone(asNumber)(code),
    orNone(asText)(reason),
  ],
  didChangeMemberCount: ({ chatRoomId, count }) => [asId(chatRoomId), asNumber(count)],
};

export const stateEvents: EventReaders<ChannelStateObserver> = {
  onUpdateChannelState: ({ fromState, toState }) => [asChannelState(fromState), asChannelState(toState)],
};

export const messageEvents: readonly (keyof ChatMessageListener)[] = [
  "beforeSendingMessage",
  "afterSendingMessage",
  "beforeReceivingMessage",
  "afterReceivingMessage",
];
