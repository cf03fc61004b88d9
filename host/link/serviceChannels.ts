import { PlatformError } from "../../app/platform/channels/Host";
import { isValueMap, type Value, type ValueMap } from "../../protocol/values";
import type { ChannelSide } from "../ChannelSide";
import { ChannelState, type Presence } from "./Presence";
import type { ServiceLink } from "./ServiceLink";

/** What a channel answers when the service cannot be reached. */
export type FailureShape = (message: string) => ValueMap;

/** Calls the service. Failures are returned in the channel's own format. */
export function askService(
  link: ServiceLink,
  channel: string,
  failure: FailureShape,
): (method: string, args: ValueMap) => Promise<ValueMap> {
  return async (method, args) => {
    try {
      const answer = await link.call(channel, method, args);
      return isValueMap(answer) ? answer : failure("The service gave no answer");
    } catch (error) {
      if (error instanceof PlatformError) return failure(error.message);
      throw error;
    }
  };
}

/** Methods that are only forwarded to the service. */
export function passOn<Method extends string>(
  ask: (method: string, args: ValueMap) => Promise<ValueMap>,
  methods: readonly Method[],
): Record<Method, (args: ValueMap) => Promise<ValueMap>> {
  const entries = methods.map((method) => [method, (args: ValueMap) => ask(method, args)]);
  return Object.fromEntries(entries) as Record<Method, (args: ValueMap) => Promise<ValueMap>>;
}

/** "portix_service": requests, and subscriptions to groups of pushes. */
export function requestChannel(link: ServiceLink, presence: Presence): ChannelSide {
  const ask = askService(link, "portix_service", (error) => ({ error, reqId: 0, sdkResCode: -1, srvResCode: -1 }));
  return {
    sendRequestWithParameters(args) {
      const { mClientHeaders } = args;
      if (isValueMap(mClientHeaders)) presence.language = mClientHeaders.lcid ?? null;
      return ask("sendRequestWithParameters", args);
    },
    initServiceWithParameters: () => 1,
    subscribeBroadcastWithParameters(args) {
      // Set before the call: if the connection breaks, the next one delivers the pushes since then.
      presence.groups = [...without(presence.groups, args), ...groupsOf(args)];
      return ask("subscribeBroadcastWithParameters", args);
    },
    unsubscribeBroadcastWithParameters(args) {
      presence.groups = without(presence.groups, args);
      return ask("unsubscribeBroadcastWithParameters", args);
    },
  };
}

function groupsOf({ mUserGrps }: ValueMap): ValueMap[] {
  return Array.isArray(mUserGrps) ? mUserGrps.filter(isValueMap) : [];
}

function without(groups: readonly ValueMap[], args: ValueMap): ValueMap[] {
  const gone = groupsOf(args);
  return groups.filter(({ mGrpType, mGrpId }) => {
    return !gone.some((group) => group.mGrpType === mGrpType && group.mGrpId === mGrpId);
  });
}

/** "portix_chatto": chat rooms, which are also the way into a meeting. */
export function chatChannel(link: ServiceLink, presence: Presence): ChannelSide {
  const failure: FailureShape = (respMsg) => ({ success: false, code: -1, respMsg, data: null });
  const ask = askService(link, "portix_chatto", failure);
  // Events are always sent, with or without observers, so none is delivered twice.
  const done = (): Value => ({ success: true, code: 0, respMsg: "", data: null });
  return {
    ...passOn(ask, [
      "init",
      "fetchMembers",
      "fetchOnlineUserInfoList",
      "fetchBasicInfoInChatRoom",
      "setUserInfoInChatRoom",
      "sendMessage",
    ]),
    addMemberObserver: done,
    removeMemberObserver: done,
    addChannelStateObserver: done,
    removeChannelStateObserver: done,
    addChatServiceMessageListener: done,
    removeChatServiceMessageListener: done,
    async open(args) {
      // Set before the call: if there is no connection, the next one opens the chat.
      presence.chat = args;
      const answer = await ask("open", args);
      if (answer.success === true) presence.changeChannelState(ChannelState.connected);
      else if (answer.code !== -1) presence.chat = undefined;
      else if (presence.chat === args) presence.changeChannelState(ChannelState.connecting);
      return answer;
    },
    close(args) {
      presence.closeChat();
      return ask("close", args);
    },
    async joinChatRoom(args) {
      const answer = await ask("joinChatRoom", args);
      if (answer.success === true) {
        presence.enterRoom(args);
        // From now on pings are frequent.
        link.look();
      }
      return answer;
    },
    leaveChatRoom(args) {
      presence.leaveRoom();
      return ask("leaveChatRoom", args);
    },
  };
}
