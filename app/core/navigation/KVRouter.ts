import { meetingRoomManager } from "../KVMeetingRoomManager";
import { KVLogger } from "../log/KVLogger";
import { KVMeetingReport } from "../reports/KVMeetingReport";
import { signedIn } from "../signedIn";
import { openDoor, type RoomFacts } from "./doors";
import { GlobalStatic } from "./GlobalStatic";
import type { JoinMeetingSource } from "./JoinMeetingSource";
import type { Page, PushedPage } from "./PageStack";

/** What a room needs to open, and what only the join report needs. */
export interface RoomEntry extends RoomFacts {
  /** When the user began to join, in milliseconds since 1970. */
  startTime?: number | undefined;
  /** The user's name before he changed it for this meeting. */
  oldNick?: string | undefined;
}

/** The numbers of the sources in the join report. */
const reportedSources: { [Source in JoinMeetingSource]?: number } = {
  fromAnony: 1,
  fromAgendaJoin: 2,
  fromListJoin: 3,
  fromJoinMeeting: 4,
};

/** Navigates on the stack of the whole app. To open a page on another stack, pass that as `context`. */
export const KVRouter = {
  push: (page: Page, context = GlobalStatic.context): PushedPage => context.push(page),
  pop: () => GlobalStatic.context.pop(),
  popUntil: (name: string) => GlobalStatic.context.popUntil(name),
  popToRoot: () => GlobalStatic.context.popToRoot(),

  /** The only way into a meeting's room. The same meeting cannot be entered twice. Returns whether it opened. */
  async pushMeetingRoom({ startTime, oldNick = "", ...room }: RoomEntry): Promise<boolean> {
    const { meetingId } = room;
    if (meetingRoomManager.isInMeeting(meetingId)) {
      KVLogger.logInfo(`前后 meetingid 相同: ${meetingId} 预防网络重放， return`);
      return false;
    }
    meetingRoomManager.joinMeeting(meetingId);
    KVMeetingReport.reportNewMeetingJoinButtonClick({
      meetingId,
      isUser: signedIn.uid !== "0" && !signedIn.isAnonymous,
      from: (room.source && reportedSources[room.source]) ?? null,
      camera: !room.closeCamera,
      microphone: room.closeMic === true,
      oldNick,
      nick: room.nick ?? null,
      seconds: startTime === undefined ? 0 : Math.trunc((Date.now() - startTime) / 1000),
    });
    const isOpen = await openDoor("meetingRoom", room);
    if (!isOpen && meetingRoomManager.isInMeeting(meetingId)) meetingRoomManager.leave();
    return isOpen;
  },
};
