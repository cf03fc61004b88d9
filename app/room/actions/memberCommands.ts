import { Rescode } from "../../../protocol/generated/global_pb";
import { shareRights } from "../../../protocol/shareRights";
import { realUid } from "../../../protocol/uids";
import { withBits } from "../../core/bits";
import { getLocale } from "../../core/texts/KVLocale";
import { RoomRequestModel } from "../../requests/RoomRequestModel";
import { type Device, deviceBits } from "../core/state/Device";
import type { OnlineUser } from "../core/state/OnlineUser";
import { inTurn } from "./inTurn";
import type { KVAbsActionCmd } from "./KVActionInvoker";
import { tellOutcome } from "./tellOutcome";

/** Gets whether the command succeeded. A sheet uses it to close itself. */
type OnResult = (isDone: boolean) => void;

/** The host asks a member to switch a device on, which also gives him the right to use it. */
const invite =
  (device: Device, ask: typeof RoomRequestModel.inviteMeetingMemberMediaAudio) =>
  (member: OnlineUser): KVAbsActionCmd =>
  (room) =>
    inTurn(room.dataModel, async () => {
      const { meetingId } = room.dataModel;
      // The servers also push this, but perhaps only after the next request.
      if (await tellOutcome(room, ask({ meetingId, member: member.userId }))) member.giveAuthority(deviceBits[device]);
    });

export const KVActionCmdHostOpenMic = invite("microphone", RoomRequestModel.inviteMeetingMemberMediaAudio);
export const KVActionCmdHostOpenCamera = invite("camera", RoomRequestModel.inviteMeetingMemberMediaVideo);

/** The host takes away a member's right to use the microphone or the camera. */
export function KVActionCmdTakeDevice(member: OnlineUser, device: Device): KVAbsActionCmd {
  return (room) =>
    inTurn(room.dataModel, async () => {
      const { meetingId } = room.dataModel;
      const { userId: memberId, authority } = member;
      const memberFAuthority = withBits(authority, deviceBits[device], false);
      await tellOutcome(room, RoomRequestModel.updateMeetingMemberMedia({ meetingId, memberId, memberFAuthority }));
    });
}

/** The host allows a member to share, or forbids it. */
export function KVActionCmdAllowShare(member: OnlineUser, isAllowed: boolean, onResult?: OnResult): KVAbsActionCmd {
  return async (room) => {
    const { meetingId } = room.dataModel;
    const { userId: memberId, authority } = member;
    const memberFAuthority = isAllowed ? authority | shareRights : authority & 3;
    const asked = RoomRequestModel.updateMeetingMemberShareAuthority({ meetingId, memberId, memberFAuthority });
    onResult?.(await tellOutcome(room, asked));
  };
}

/** The result codes for too many open microphones or cameras. */
const tooMany = { microphone: Rescode.AUDIO_REACH_MAX, camera: Rescode.VIDEO_REACH_MAX };

/** The host grants a member's request. */
export function KVActionCmdGrantRequest(member: OnlineUser, device: Device, onResult?: OnResult): KVAbsActionCmd {
  return (room) =>
    inTurn(room.dataModel, async () => {
      const answer = await RoomRequestModel.vmtgMtgmgrHostHandlerFAuthority({
        meetingId: room.dataModel.meetingId,
        applyMember: member.userId,
        isAgree: true,
        isApplyAudioType: device === "microphone",
      });
      if (answer?.rescode === tooMany[device]) answer.description = getLocale("Meeting_max");
      const isDone = await tellOutcome(room, Promise.resolve(answer));
      if (isDone) room.onRequestAgreed(member, device);
      onResult?.(isDone);
    });
}

export function KVActionCmdAssignHost(member: string, onResult?: OnResult): KVAbsActionCmd {
  return async (room) => {
    const { meetingId } = room.dataModel;
    const asked = RoomRequestModel.updateMeetingHost({ meetingId, memberId: realUid(member) });
    onResult?.(await tellOutcome(room, asked, "Meeting_operation_success"));
  };
}

/** Removes a member from the meeting. */
export function KVActionCmdKickOff(member: string, onResult?: OnResult): KVAbsActionCmd {
  return async (room) => {
    const { meetingId } = room.dataModel;
    const asked = RoomRequestModel.meetingKickoff({ meetingId, member });
    onResult?.(await tellOutcome(room, asked, "Meeting_operation_success"));
  };
}

/** The user declines the host's invitation to switch his microphone on. */
export const KVActionCmdOperateRejectAudio: KVAbsActionCmd = async (room) => {
  await tellOutcome(room, RoomRequestModel.operateMediaInviteAudio(room.dataModel));
};

export const KVActionCmdOperateRejectVideo: KVAbsActionCmd = async (room) => {
  await tellOutcome(room, RoomRequestModel.operateMediaInviteVideo(room.dataModel));
};
