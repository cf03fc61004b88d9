import { realUid } from "../../../protocol/uids";
import { RoomRequestModel } from "../../requests/RoomRequestModel";
import type { KVAbsActionCmd } from "./KVActionInvoker";
import { tellOutcome } from "./tellOutcome";

/** Hears whether it is done. Whoever has opened a sheet for the command closes it then. */
type OnResult = (isDone: boolean) => void;

/** The host asks a member to switch his microphone on. */
export function KVActionCmdHostOpenMic(member: string): KVAbsActionCmd {
  return async (room) => {
    const { meetingId } = room.dataModel;
    await tellOutcome(room, RoomRequestModel.inviteMeetingMemberMediaAudio({ meetingId, member }));
  };
}

/** The same with the camera. The member gets his place among the videos whatever the answer. */
export function KVActionCmdHostOpenCamera(member: string): KVAbsActionCmd {
  return async (room) => {
    const { meetingId, video } = room.dataModel;
    await tellOutcome(room, RoomRequestModel.inviteMeetingMemberMediaVideo({ meetingId, member }));
    video.videoLayoutAddUser(member);
  };
}

export function KVActionCmdAssignHost(member: string, onResult?: OnResult): KVAbsActionCmd {
  return async (room) => {
    const { meetingId } = room.dataModel;
    const asked = RoomRequestModel.updateMeetingHost({ meetingId, memberId: realUid(member) });
    onResult?.(await tellOutcome(room, asked, "Meeting_operation_success"));
  };
}

/** Puts a member out of the meeting. */
export function KVActionCmdKickOff(member: string, onResult?: OnResult): KVAbsActionCmd {
  return async (room) => {
    const { meetingId } = room.dataModel;
    const asked = RoomRequestModel.meetingKickoff({ meetingId, member });
    onResult?.(await tellOutcome(room, asked, "Meeting_operation_success"));
  };
}

/** The user does not want his microphone on yet, though the host has asked him. */
export const KVActionCmdOperateRejectAudio: KVAbsActionCmd = async (room) => {
  await tellOutcome(room, RoomRequestModel.operateMediaInviteAudio(room.dataModel));
};

export const KVActionCmdOperateRejectVideo: KVAbsActionCmd = async (room) => {
  await tellOutcome(room, RoomRequestModel.operateMediaInviteVideo(room.dataModel));
};
