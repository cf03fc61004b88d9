import type { AppSide } from "../../app/platform/channels/Host";
import { newId } from "../../app/platform/newId";
import type { EventFrame } from "../../protocol/frames";
import { isValueMap, type Value, type ValueMap } from "../../protocol/values";
import { deviceId } from "../deviceId";
import { type KeptAccount, keptAccount } from "./keptAccount";
import type { LinkUser } from "./ServiceLink";
import type { ServiceSocket } from "./ServiceSocket";

/** What signs in without asking the person again: an account's kept secret, or a guest's uid and token. */
export type SignIn = { account: KeptAccount } | { guest: ValueMap };

/** Hears of the media streams' share in all this. */
interface MediaListener {
  onEvent(name: string, data: ValueMap): void;
  onLost(): void;
  /** The connection is back. Given are the streams of the others, or nothing if the service has given up the own ones. */
  onReturn(others: readonly ValueMap[] | undefined): void;
}

export const ChannelState = { off: 0, connecting: 1, connected: 2 } as const;
type ChannelState = (typeof ChannelState)[keyof typeof ChannelState];

/** Who is here, and where. A new connection is told all of it, so that the app goes on as if nothing had happened. */
export class Presence implements LinkUser {
  signIn: SignIn | undefined;
  /** The arguments that opened the chat. */
  chat: ValueMap | undefined;
  groups: readonly ValueMap[] = [];
  /** As the last request had it. The service's own words come in it. */
  language: Value = null;
  iceServers: RTCIceServer[] = [];
  media: MediaListener | undefined;

  /** Tells this page, when it comes back, from another one of the same user. */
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

  /** The app reloads all members at each change to "connected", so it hears of real changes only. */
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
    const { epoch = null, iceServers } = isValueMap(hello) ? hello : {};
    this.iceServers = Array.isArray(iceServers) ? iceServers : [];
    if (epoch !== this.epoch) {
      // A service that was started anew numbers its events anew.
      this.epoch = epoch;
      this.lastEvent = 0;
    }

    await this.signOutLate(connection);

    const { signIn } = this;
    if (signIn) await this.signInAgain(connection, signIn);
    if (this.chat) await connection.call("portix_chatto", "open", this.chat);
    if (this.room) await this.resume(connection, this.room);
    // What was missed comes before this answer.
    await connection.call("link", "ping", {});
    // On a slow way the app may have stopped waiting meanwhile, and taken the kept user as signed in.
    if (this.signIn && this.signIn !== signIn) await this.signInAgain(connection, this.signIn);
    if (this.chat) this.changeChannelState(ChannelState.connected);
  }

  onEvent({ n, ch, d }: EventFrame): void {
    if (n !== undefined) this.lastEvent = n;
    const { broadcastName, methodName, broadcastData } = d;
    if (ch === "media") {
      this.media?.onEvent(String(broadcastName), isValueMap(broadcastData) ? broadcastData : {});
      return;
    }
    // Whoever was put out must not come back by himself.
    if (methodName === "didChatRoomMemberOffline") this.leaveRoom();
    if (broadcastName === "kickOff") this.putOut();
    this.app.emit(ch, d);
  }

  onLost(): void {
    this.media?.onLost();
    if (this.chat) this.changeChannelState(ChannelState.connecting);
  }

  /** Somebody has signed out while the service could not be reached. */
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

  /** Takes the seat again, and asks for what happened meanwhile. */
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

  /** The service no longer takes this user. */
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
