import { runInAction } from "mobx";
import { isValueMap, type ValueMap } from "../../../../protocol/values";
import { PortixChatto } from "../../../bridges/chatto/PortixChatto";
import { KVToast } from "../../../core/KVToast";
import { KVLogger, printCostTime } from "../../../core/log/KVLogger";
import { getLocale } from "../../../core/texts/KVLocale";
import { RoomRequestModel } from "../../../requests/RoomRequestModel";
import type { CommonDataModel } from "../state/CommonDataModel";
import { standInName } from "../state/OnlineUser";

const tag = "CommonDataModel";
/** The chat room lists no more at once. Further members are added when they join. */
const mostMembers = 500;

/**
 * Loads the room's state when the room opens and after each interruption. Each answer is applied as soon as it arrives,
 * so that it never overwrites a later push.
 */
export class RoomLoader {
  constructor(private readonly room: CommonDataModel) {}

  async refreshData(): Promise<void> {
    const start = performance.now();
    // Sent before the others' names are requested, so that everybody gets the newest name.
    this.publishSelfInfo();
    await Promise.all([this.queryChatRoomInfo(), this.queryOnlineList()]);
    printCostTime(start, "_queryOnlineList");
  }

  /** Loads the meeting's title, its lock, and the details for invitations. */
  async queryMeetingInfo(): Promise<void> {
    const start = performance.now();
    const info = await RoomRequestModel.queryMeetingInfo(this.room);
    printCostTime(start, "_checkMeetingInfo");
    if (info?.meetingStatus) this.room.setMeetingInfo(info);
  }

  /** Loads the meeting's link, and what the host allows everybody. */
  async queryChatRoomInfo(): Promise<void> {
    const { rights, roomId } = this.room;
    const { data } = await PortixChatto.fetchBasicInfoInChatRoom({ chatRoomId: roomId });
    const extra = readExtra(data?.appExtra);
    if (!extra) return;
    const { FAuthority, MeetingUrl } = extra;
    if (typeof FAuthority === "string" && /^\d+$/.test(FAuthority)) rights.load(Number(FAuthority));
    this.room.change({ meetingUrl: typeof MeetingUrl === "string" ? MeetingUrl : "" });
  }

  /** Loads the role, the rights and the share of each member. */
  async queryMembersAuth(uids: readonly string[], needSyn: boolean): Promise<void> {
    const { meetingId } = this.room;
    const answer = await RoomRequestModel.queryMemberListInfo({ meetingId, list: uids, needSyn });
    const { self, userHardwareState } = this.room;
    const couldBeHeard = self.hasAudioAuth && !userHardwareState.isMicOff;
    runInAction(() => {
      for (const status of answer?.memberStatus ?? []) this.room.applyStatus(status);
    });
    // After a long interruption, a muted meeting does not know any more that the host let him speak.
    if (couldBeHeard && !self.hasAudioAuth) KVToast.show(getLocale("Room_Mic_forbid"));
  }

  /** Changes the user's name in this meeting. */
  setChatRoomNick(name: string): void {
    this.room.self.change({ userName: name });
    this.publishSelfInfo();
  }

  private async queryOnlineList(): Promise<void> {
    const { roomId: chatRoomId, members } = this.room;
    const { data: uids } = await PortixChatto.fetchMembers({ chatRoomId, count: mostMembers });
    if (!uids) return;
    this.room.setPresent(uids, uids.length < mostMembers);
    const present = members.onlineList.map(({ userId }) => userId);
    await Promise.all([
      this.queryMembersAuth(present, true),
      this.queryUserInfo(),
      this.queryVideoLayout(),
      this.queryRequestList(),
    ]);
  }

  private async queryUserInfo(): Promise<void> {
    const { roomId: chatRoomId, members, self } = this.room;
    const { data = [] } = await PortixChatto.fetchOnlineUserInfoList({ chatRoomId });
    runInAction(() => {
      // Skips the user himself: his name may have changed since the request.
      for (const { user, info } of data) if (user !== self.userId) members.setUserInfo(user, info);
    });
  }

  private async queryVideoLayout(): Promise<void> {
    const answer = await RoomRequestModel.queryVideoLayout(this.room);
    if (answer?.rescode === 0) this.room.video.load(answer.memberlist);
  }

  private async queryRequestList(): Promise<void> {
    const answer = await RoomRequestModel.vmtgMtgmgrQueryApplyMemberList(this.room);
    if (answer?.rescode === 0) this.room.requests.load(answer.infos);
  }

  /** A stand-in name is not sent: each app shows it in its own language. */
  private publishSelfInfo(): void {
    const { roomId: chatRoomId, self } = this.room;
    const { userId, userName, userPortrait: photo } = self;
    const nick = userName === standInName(userId) ? "" : userName;
    const infos = { ...(nick && { nick }), ...(photo && { photo }) };
    void PortixChatto.setUserInfoInChatRoom({ chatRoomId, infos });
  }
}

/** Reads the extra data that the meeting service stores with the chat room. */
function readExtra(text = ""): ValueMap | undefined {
  try {
    const extra: unknown = text && JSON.parse(text);
    return isValueMap(extra) ? extra : undefined;
  } catch (error) {
    KVLogger.logError(`Unreadable appExtra: ${error}`, tag);
    return undefined;
  }
}
