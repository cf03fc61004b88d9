import { KVMeetingRoomMemberReport } from "../../../core/reports/KVMeetingRoomReport";
import type { RoomController } from "../../core/RoomController";
import type { OnlineUser } from "../../core/state/OnlineUser";

/** Tells the analytics what was tapped in the member list, with how things stood before. */
export function reportMemberAction(
  { room, member, isInList }: { room: RoomController; member: OnlineUser; isInList: boolean },
  clickIndex: number,
  more: { isSetHostSuccess?: boolean; originName?: string; modifyName?: string } = {},
): void {
  if (!isInList) return;
  const { self, userHardwareState, video } = room.dataModel;
  KVMeetingRoomMemberReport.reportMemberClickAction({
    clickIndex,
    // Only a host acts on others, though he may have handed the meeting over by now.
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
