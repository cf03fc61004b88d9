import { Rescode } from "../../../../protocol/generated/global_pb";
import { joinCodes } from "../../../../protocol/joinCodes";
import type { ChannelStateObserver, ChatRoomMemberObserver, UserInfos } from "../../../bridges/chatto/observers";
import { ChannelState } from "../../../bridges/chatto/observers";
import { KVLogger, unawaited } from "../../../core/log/KVLogger";
import { KVMetricsReporter } from "../../../core/reports/KVMetricsReporter";
import { getLocale } from "../../../core/texts/KVLocale";
import type { TextKey } from "../../../core/texts/KVLocaleEn";
import type { CommonDataModel } from "../state/CommonDataModel";
import type { RoomLoader } from "./RoomLoader";

const tag = "CommonDataModel";

/** The result codes for why the user is no longer in the meeting. */
const seatLoss = { end: Rescode.Meeting_MeetingEnd, removal: Rescode.Meeting_MeetingRejoin };

/** The same for other reasons, with their texts. A guest who was cut off may find the meeting locked or full. */
const otherLosses: Readonly<Record<number, TextKey>> = {
  [Rescode.Meeting_Authen]: "Room_not_join_again",
  [joinCodes.locked]: "Server_Meeting_MeetingLock",
  [joinCodes.full]: "Server_Meeting_MeetingMemberFull",
};

/** Called when the user is no longer in the meeting, to tell him why. */
export interface PutOut {
  onMeetingEnd(wasOffline?: boolean): void;
  onKickOff(reason: string, wasOffline?: boolean): void;
  leaveAndTell(reason: string): void;
}

/** Follows the meeting's chat room: who joins and leaves, and the members' names. */
export class ChatRoomObserver implements ChatRoomMemberObserver, ChannelStateObserver {
  constructor(
    private readonly room: CommonDataModel,
    private readonly loader: RoomLoader,
    private readonly exit: PutOut,
  ) {}

  didJoinMembers(chatRoomId: string, uids: readonly string[]): void {
    // When the user himself joins, a reload follows, which lists everybody.
    if (!this.isHere(chatRoomId) || uids.includes(this.room.self.userId)) return;
    KVLogger.logInfo(`_userMap add user: ${uids}`, tag);
    for (const uid of uids) this.room.addMember(uid);
    unawaited(this.loader.queryMembersAuth(uids, false), tag);
  }

  didChatRoomMemberLeave(chatRoomId: string, uids: readonly string[]): void {
    if (!this.isHere(chatRoomId)) return;
    KVLogger.logInfo(`_userMap did remove user: ${uids}`, tag);
    for (const uid of uids) this.room.removeMember(uid);
  }

  didKickMembers(chatRoomId: string, uids: readonly string[], _operator: string | undefined, reason: string): void {
    if (!this.isHere(chatRoomId)) return;
    if (uids.includes(this.room.self.userId)) this.exit.onKickOff(reason);
    else this.didChatRoomMemberLeave(chatRoomId, uids);
  }

  didUserInfoSet(chatRoomId: string, uid: string, infos: UserInfos): void {
    if (this.isHere(chatRoomId)) this.room.members.setUserInfo(uid, infos);
  }

  /** After a lost connection, the user gets the same message as if he had been online. */
  didChatRoomMemberOffline(_chatRoomId: string, code: number | undefined, reason = ""): void {
    if (code === seatLoss.end) this.exit.onMeetingEnd(true);
    else if (code === seatLoss.removal) this.exit.onKickOff(reason, true);
    else this.exit.leaveAndTell(getLocale(otherLosses[code ?? 0] ?? "Meeting_join_exception"));
    KVMetricsReporter.reportChattoLeave();
  }

  onUpdateChannelState(fromState: ChannelState, toState: ChannelState): void {
    KVLogger.logInfo(`onUpdateChannelState fromState: ${fromState}, toState: ${toState}`, tag);
    if (toState !== ChannelState.Connected) return;
    unawaited(this.loader.refreshData(), tag);
    unawaited(this.loader.queryMeetingInfo(), tag);
  }

  private isHere(chatRoomId: string): boolean {
    if (chatRoomId === this.room.roomId) return true;
    KVLogger.logInfo(`Dropped an event of the chat room ${chatRoomId}`, tag);
    return false;
  }
}
