import type { ChannelStateObserver, ChatRoomMemberObserver, UserInfos } from "../../../bridges/chatto/observers";
import { ChannelState } from "../../../bridges/chatto/observers";
import { KVLogger, unawaited } from "../../../core/log/KVLogger";
import { KVMetricsReporter } from "../../../core/reports/KVMetricsReporter";
import { getLocale } from "../../../core/texts/KVLocale";
import type { CommonDataModel } from "../state/CommonDataModel";
import type { RoomLoader } from "./RoomLoader";

const tag = "CommonDataModel";

/** The result codes that say how a seat was lost. */
const seatLoss = { end: 3630012, removal: 3630017, otherPage: 3630002 };

/** The user is out of the meeting, for a reason that he is to be told. */
export interface PutOut {
  onMeetingEnd(): void;
  onKickOff(reason: string): void;
  leaveAndTell(reason: string): void;
}

/** Hears from the meeting's chat room who comes and goes, and how they are called. */
export class ChatRoomObserver implements ChatRoomMemberObserver, ChannelStateObserver {
  constructor(
    private readonly room: CommonDataModel,
    private readonly loader: RoomLoader,
    private readonly exit: PutOut,
  ) {}

  didJoinMembers(chatRoomId: string, uids: readonly string[]): void {
    // The own arrival is followed by a reload, which lists everybody.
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

  /** Who was cut off meanwhile reads what he would have read then. */
  didChatRoomMemberOffline(_chatRoomId: string, code: number | undefined, reason = ""): void {
    if (code === seatLoss.end) this.exit.onMeetingEnd();
    else if (code === seatLoss.removal) this.exit.onKickOff(reason);
    else
      this.exit.leaveAndTell(getLocale(code === seatLoss.otherPage ? "Room_not_join_again" : "Meeting_join_exception"));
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
