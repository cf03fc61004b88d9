import { runInAction } from "mobx";
import { isValueMap, type ValueMap } from "../../../../protocol/values";
import { PortixChatto } from "../../../bridges/chatto/PortixChatto";
import { KVLogger, printCostTime } from "../../../core/log/KVLogger";
import { signedIn } from "../../../core/signedIn";
import { TabText } from "../../../platform/storage/TabText";
import { RoomRequestModel } from "../../../requests/RoomRequestModel";
import type { CommonDataModel } from "../state/CommonDataModel";
import { standInName } from "../state/OnlineUser";

const tag = "CommonDataModel";
/** The chat room lists no more at once. The others are known from when they join. */
const mostMembers = 500;

/** What a guest was called last. Whoever loads the tab anew comes back by a link, and is asked for his name again. */
export const guestName = new TabText("guestName");

/**
 * Fills the room's state, when the room opens and after each interruption. Each answer is applied as it comes, so that
 * it never undoes a push that followed it.
 */
export class RoomLoader {
  constructor(private readonly room: CommonDataModel) {}

  async refreshData(): Promise<void> {
    const start = performance.now();
    // Before the others' names are asked for, so that everybody hears the newest.
    this.publishSelfInfo();
    await Promise.all([this.queryChatRoomInfo(), this.queryOnlineList()]);
    printCostTime(start, "_queryOnlineList");
  }

  /** Asks for the meeting's title, its lock, and what invitations say of it. */
  async queryMeetingInfo(): Promise<void> {
    const start = performance.now();
    const info = await RoomRequestModel.queryMeetingInfo(this.room);
    printCostTime(start, "_checkMeetingInfo");
    if (info?.meetingStatus) this.room.setMeetingInfo(info);
  }

  /** Brings the meeting's link up to date, and what the host lets everybody do. */
  async queryChatRoomInfo(): Promise<void> {
    const { rights, roomId } = this.room;
    const { data } = await PortixChatto.fetchBasicInfoInChatRoom({ chatRoomId: roomId });
    const extra = readExtra(data?.appExtra);
    if (!extra) return;
    const { FAuthority, MeetingUrl } = extra;
    if (typeof FAuthority === "string" && /^\d+$/.test(FAuthority)) rights.load(Number(FAuthority));
    this.room.change({ meetingUrl: typeof MeetingUrl === "string" ? MeetingUrl : "" });
  }

  /** Asks for the role, the rights and the share of each. */
  async queryMembersAuth(uids: readonly string[], needSyn: boolean): Promise<void> {
    const { meetingId } = this.room;
    const answer = await RoomRequestModel.queryMemberListInfo({ meetingId, list: uids, needSyn });
    runInAction(() => {
      for (const status of answer?.memberStatus ?? []) this.room.applyStatus(status);
    });
  }

  /** Changes the own name in this meeting. */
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
      // The own name may have changed since the question.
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

  /** Whoever has no name tells none. */
  private publishSelfInfo(): void {
    const { roomId: chatRoomId, self } = this.room;
    const { userId, userName, userPortrait: photo } = self;
    const nick = userName === standInName(userId) ? "" : userName;
    if (nick && signedIn.isAnonymous) guestName.text = nick;
    const infos = { ...(nick && { nick }), ...(photo && { photo }) };
    void PortixChatto.setUserInfoInChatRoom({ chatRoomId, infos });
  }
}

/** What the meeting service has written beside the chat room's name. */
function readExtra(text = ""): ValueMap | undefined {
  try {
    const extra: unknown = text && JSON.parse(text);
    return isValueMap(extra) ? extra : undefined;
  } catch (error) {
    KVLogger.logError(`Unreadable appExtra: ${error}`, tag);
    return undefined;
  }
}
