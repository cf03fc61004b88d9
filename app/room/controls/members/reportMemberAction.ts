import { KVMeetingRoomMemberReport } from "../../../core/reports/KVMeetingRoomReport";
import type { RoomController } from "../../core/RoomController";
import type { OnlineUser } from "../../core/state/OnlineUser";

/** Reports a tap in the member list to the analytics, with the state before it. */
export function reportMemberAction(
  { room, member, isInList }: { room: RoomController; member: OnlineUser; isInList: boolean },
  clickIndex: number,
  more: { isSetHostSuccess?: boolean; originName?: string; modifyName?: string } = {},
): void {
  if (!isInList) return;
  const { self, userHardwareState, video } = room.dataModel;
  KVMeetingRoomMemberReport.reportMemberClickAction({
    clickIndex,
    // Only a host can act on others, but he may have passed on his role meanwhile.
    isHost: self.isHost || !member.isSelf,
    isSelf: member.isSelf,
    isMicOpen: !userHardwareState.isMicOff,
    isCameraOpen: !userHardwareState.isCameraOff,
    isAllowCamera: member.hasVideoAuth,
    isAllowMic: member.hasAudioAuth,
    isAllowShare: member.hasPresentationAuth,
    isFullScreen: video.fullScreenId === member.userId,
    ...more,
  });
}
