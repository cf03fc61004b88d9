import type { Value, ValueMap } from "../../../protocol/values";
import { Portixlogger } from "../Portixlogger";
import { answer, answerWith } from "../wire/answers";
import { bridge } from "../wire/bridge";
import { hearEvents, passOn } from "../wire/hearEvents";
import { id, map, optional, text, texts } from "../wire/kinds";
import { Listeners } from "../wire/Listeners";
import { asId, asList, asMap, asText, orNone, recordOf } from "../wire/readers";
import { asMessage, contentToSend, identityToSend } from "./messages";
import {
  asUserInfos,
  asUsers,
  type ChannelStateObserver,
  type ChatMessageListener,
  type ChatRoomMemberObserver,
  memberEvents,
  messageEvents,
  stateEvents,
} from "./observers";

const tag = "PortixChattoVund";
const channel = { channel: "portix_chatto", tag };
const room = { chatRoomId: id };

const operations = bridge(channel, {
  init: { args: { appId: id }, reply: answer },
  open: {
    args: { uid: id, region: text, tags: texts, token: text },
    reply: answer,
    log: "open uid: {uid}, region: {region}, tags: {tags}",
  },
  close: { reply: answer, log: "close" },

  /** The service checks `extra` before it lets the user in. It may hold the meeting's password. */
  joinChatRoom: { args: { ...room, extra: optional(map) }, reply: answer, log: "joinChatRoom roomId: {chatRoomId}" },
  leaveChatRoom: { args: room, reply: answer, log: "leaveChatRoom roomId: {chatRoomId}" },
  /** The uids of the members. */
  fetchMembers: {
    args: { ...room, offset: (offset = 0) => offset, count: (count = 100) => count },
    reply: answerWith(asUsers),
    log: "fetchMembers roomId: {chatRoomId}, offset: {offset}, count:{count}",
  },
  /** The details that each member has set for this room. */
  fetchOnlineUserInfoList: {
    args: room,
    reply: answerWith((value) =>
      asList(value ?? []).map((item) => {
        const { user, info } = asMap(item);
        return { user: asId(asMap(user).id), info: asUserInfos(info) };
      }),
    ),
    log: "fetchOnlineUserInfoList roomId: {chatRoomId}",
  },
  fetchBasicInfoInChatRoom: {
    args: room,
    reply: answerWith(orNone(recordOf({ name: asText, desc: asText, bulletin: asText, appExtra: asText }))),
    log: "fetchBasicInfoInChatRoom roomId: {chatRoomId}",
  },
  /** Sets what the other members see of the user: "nick" and "photo". */
  setUserInfoInChatRoom: {
    args: { ...room, infos: map },
    reply: answer,
    log: "setUserInfoInChatRoom roomId: {chatRoomId}, info: {infos}",
  },

  sendMessage: {
    args: {
      sender: optional(identityToSend),
      receiver: optional(identityToSend),
      pushContent: optional(map),
      appExtra: optional(text),
      chatContent: optional(contentToSend),
      uuid: optional(text),
      target: optional(identityToSend),
    },
    reply: answer,
    log: "sendMessage",
  },
});

const natively = bridge(channel, {
  addMemberObserver: { reply: answer },
  removeMemberObserver: { reply: answer },
  addChannelStateObserver: { reply: answer },
  removeChannelStateObserver: { reply: answer },
  addChatServiceMessageListener: { args: { listenerid: text }, reply: answer },
  removeChatServiceMessageListener: { args: { listenerid: text }, reply: answer },
});

/** Observers of one kind. The SDK sends their events from the first `add` to the last `remove`. */
function observers<L extends object>(attach: () => Promise<unknown>, detach: () => Promise<unknown>) {
  const listeners = new Listeners<L>();
  return {
    listeners,
    add(observer: L): void {
      if (listeners.has(observer)) return;
      if (listeners.size === 0) attach();
      listeners.add(observer);
    },
    remove(observer: L): void {
      listeners.remove(observer);
      if (listeners.size === 0) detach();
    },
  };
}

const ofMembers = observers<ChatRoomMemberObserver>(natively.addMemberObserver, natively.removeMemberObserver);
const ofState = observers<ChannelStateObserver>(natively.addChannelStateObserver, natively.removeChannelStateObserver);

/** By the id of their conversation. */
const messageListeners = new Map<string, Listeners<ChatMessageListener>>();
const allConversations = "";
/** The SDK sees all message listeners as this single one. */
const oneListener = { listenerid: "1" };

/** For each kind of event: its listeners, and how they are called. */
const eventKinds = new Map<string, { heard: { size: number }; tell: (method: string, data: Value) => void }>([
  [
    "portix_chatto_RoomMember_Observer_event",
    { heard: ofMembers.listeners, tell: (method, data) => passOn(method, data, memberEvents, ofMembers.listeners) },
  ],
  [
    "portix_chatto_ChannelState_Observer_event",
    { heard: ofState.listeners, tell: (method, data) => passOn(method, data, stateEvents, ofState.listeners) },
  ],
  ["portix_chatto_ChatService_messageListener_event", { heard: messageListeners, tell: tellMessage }],
]);

function onEvent(name: string, data: Value, { methodName }: ValueMap): void {
  const kind = eventKinds.get(name);
  if (!kind?.heard.size) return;
  const method = asText(methodName);
  // The data may be a chat text, so it is not logged.
  Portixlogger.info(tag, "_onRcvBroadcast", `${name} , ${method}`);
  kind.tell(method, data);
}

function tellMessage(method: string, data: Value): void {
  const event = messageEvents.find((known) => known === method);
  if (!event) return;
  const message = asMessage(data);
  if (message.target) messageListeners.get(message.target.id)?.tell(event, message);
  messageListeners.get(allConversations)?.tell(event, message);
}

/** Chat rooms: members, their coming and going, and messages. No operation rejects: check the answer's `success`. */
export const PortixChatto = {
  ...operations,

  /** Call this first: it starts the events. */
  init(given: { appId: string }) {
    hearEvents({ events: "portix_chatto_event", tag }, onEvent);
    return operations.init(given);
  },

  addChatRoomMemberObserver: ofMembers.add,
  removeChatRoomMemberObserver: ofMembers.remove,
  addChannelStateObserver: ofState.add,
  removeChannelStateObserver: ofState.remove,

  /** Hears the messages of one conversation, or of all. */
  addChatServiceMessageListener(listener: ChatMessageListener, conversation = allConversations): void {
    if (messageListeners.size === 0) natively.addChatServiceMessageListener(oneListener);
    const listeners = messageListeners.get(conversation) ?? new Listeners<ChatMessageListener>();
    messageListeners.set(conversation, listeners);
    if (!listeners.has(listener)) listeners.add(listener);
  },

  removeChatServiceMessageListener(listener: ChatMessageListener, conversation = allConversations): void {
    const listeners = messageListeners.get(conversation);
    listeners?.remove(listener);
    if (listeners?.size === 0) messageListeners.delete(conversation);
    if (messageListeners.size === 0) natively.removeChatServiceMessageListener(oneListener);
  },

  /** Forgets all message listeners. The observers of members and of the connection stay. */
  cleanAllCallback(): void {
    messageListeners.clear();
  },
};
