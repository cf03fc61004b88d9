import type { AppSide } from "../../app/platform/channels/Host";
import { newId } from "../../app/platform/newId";
import type { EventFrame } from "../../protocol/frames";
import { isValueMap, type Value, type ValueMap } from "../../protocol/values";
import { deviceId } from "../deviceId";
import { type KeptAccount, keptAccount } from "./keptAccount";
import type { LinkUser } from "./ServiceLink";
import type { ServiceSocket } from "./ServiceSocket";

/** What signs the user in again without asking: an account's stored secret, or a guest's uid and token. */
export type SignIn = { account: KeptAccount } | { guest: ValueMap };

/** Receives the events that concern media. */
interface MediaListener {
  onEvent(name: string, data: ValueMap): void;
  onLost(): void;
  /** The connection is back. `others`: the other members' streams, or undefined if the service has dropped our own. */
  onReturn(others: readonly ValueMap[] | undefined): void;
}

export const ChannelState = { off: 0, connecting: 1, connected: 2 } as const;
type ChannelState = (typeof ChannelState)[keyof typeof ChannelState];

/**
 * The signed-in user, and the chat and room that are open. Each new connection gets all of it, so the app notices no
 * break.
 */
export class Presence implements LinkUser {
  signIn: SignIn | undefined;
  /** The arguments that opened the chat. */
  chat: ValueMap | undefined;
  groups: readonly ValueMap[] = [];
  /** The language of the last request. The service answers in it. */
  language: Value = null;
  media: MediaListener | undefined;

  /** Lets the service tell this page, when it reconnects, from another page of the same user. */
  private readonly page = newId();
  private room: { chatRoomId: Value; extra: Value } | undefined;
  private epoch: Value = null;
  private lastEvent = 0;
  private channelState: ChannelState = ChannelState.off;

  constructor(private readonly app: AppSide) {}

  isBusy(): boolean {
    return this.room !== undefined;
  }

  enterRoom({ chatRoomId = null, extra = {} }: ValueMap): void {
    this.room = { chatRoomId, extra };
    this.lastEvent = 0;
  }

  leaveRoom(): void {
    this.room = undefined;
    this.groups = [];
  }

  signOut(): void {
    this.signIn = undefined;
    this.closeChat();
  }

  closeChat(): void {
    this.chat = undefined;
    this.leaveRoom();
    this.changeChannelState(ChannelState.off);
  }

  /** The app reloads all members at each change to "connected", so only real changes are sent. */
  changeChannelState(toState: ChannelState): void {
    const fromState = this.channelState;
    if (fromState === toState) return;
    this.channelState = toState;
    this.tellChat("portix_chatto_ChannelState_Observer_event", "onUpdateChannelState", { fromState, toState });
  }

  async greet(connection: ServiceSocket): Promise<void> {
    const hello = await connection.call("link", "hello", {
      device: await deviceId(),
      page: this.page,
      lcid: this.language,
    });
    const { epoch = null } = isValueMap(hello) ? hello : {};
    if (epoch !== this.epoch) {
      // After a restart the service numbers its events from the start.
      this.epoch = epoch;
      this.lastEvent = 0;
    }

    await this.signOutLate(connection);

    // Read only now: on a slow connection the app may have stopped waiting, and treated the stored user as signed in.
    const { signIn } = this;
    if (!signIn && !this.chat) return;
    if (signIn) await this.signInAgain(connection, signIn);
    if (this.chat) await connection.call("portix_chatto", "open", this.chat);
    if (this.room) await this.resume(connection, this.room);
    // The service sends missed events before it answers this ping.
    await connection.call("link", "ping", {});
    if (this.chat) this.changeChannelState(ChannelState.connected);
  }

  onEvent({ n, ch, d }: EventFrame): void {
    if (n !== undefined) this.lastEvent = n;
    const { broadcastName, methodName, broadcastData } = d;
    if (ch === "media") {
      this.media?.onEvent(String(broadcastName), isValueMap(broadcastData) ? broadcastData : {});
      return;
    }
    // A member who was removed must not rejoin automatically.
    if (methodName === "didChatRoomMemberOffline") this.leaveRoom();
    if (broadcastName === "kickOff") this.putOut();
    this.app.emit(ch, d);
  }

  onLost(): void {
    this.media?.onLost();
    if (this.chat) this.changeChannelState(ChannelState.connecting);
  }

  /** Repeats a sign-out that could not reach the service. */
  private async signOutLate(connection: ServiceSocket): Promise<void> {
    const signin = await keptAccount.leaving();
    if (!signin) return;
    try {
      await connection.call("portix_acctra", "logoutWithParameters", { signin });
      await keptAccount.hasLeft();
    } catch (error) {
      console.error("The service has not taken a sign-out:", error);
    }
  }

  private async signInAgain(connection: ServiceSocket, signIn: SignIn): Promise<void> {
    const account = "account" in signIn ? await keptAccount.renewed(signIn.account) : undefined;
    const answer =
      "guest" in signIn
        ? await connection.call("portix_acctra", "anonymousLogin", signIn.guest)
        : await connection.call("portix_acctra", "autoLoginWithParameters", { signin: account?.signin ?? null });
    const { code = null, success, error = "" } = isValueMap(answer) ? answer : {};
    if (code === 0 || success === true) return;
    if (account) void keptAccount.forget(account);
    const { room } = this;
    this.putOut();
    if (account) {
      const broadcastData = { code, description: error };
      this.app.emit("portix_acctra.event", { broadcastName: "kickOff", broadcastData });
    }
    if (room) this.tellOffline(room.chatRoomId);
  }

  /** Rejoins the room and asks for missed events. */
  private async resume(connection: ServiceSocket, room: { chatRoomId: Value; extra: Value }): Promise<void> {
    const { groups, epoch, lastEvent: after } = this;
    const answer = await connection.call("link", "resume", { ...room, groups, epoch, after });
    if (isValueMap(answer) && answer.success === true) {
      this.media?.onReturn(Array.isArray(answer.media) ? answer.media.filter(isValueMap) : undefined);
    } else if (this.room === room) {
      this.leaveRoom();
      const { code = null, respMsg = null } = isValueMap(answer) ? answer : {};
      this.tellOffline(room.chatRoomId, { code, reason: respMsg });
    }
  }

  /** The service no longer accepts this user. */
  private putOut(): void {
    if (this.signIn && "account" in this.signIn) void keptAccount.forget(this.signIn.account);
    this.signOut();
  }

  private tellOffline(chatRoomId: Value, why: ValueMap = {}): void {
    this.tellChat("portix_chatto_RoomMember_Observer_event", "didChatRoomMemberOffline", { chatRoomId, ...why });
  }

  private tellChat(broadcastName: string, methodName: string, broadcastData: ValueMap): void {
    this.app.emit("portix_chatto_event", { broadcastName, methodName, broadcastData });
  }
}
