import type { VmtgMtgmgrUpdateRoletype } from "../../../../protocol/generated/broadcast_pb";
import { ActionType, MemberStatusFlag } from "../../../../protocol/generated/global_pb";
import { KVToast } from "../../../core/KVToast";
import { KVLogger, unawaited } from "../../../core/log/KVLogger";
import { getLocale } from "../../../core/texts/KVLocale";
import type { KVRoomEvents } from "../../../requests/KVBroadcastDispatcher";
import type { CommonDataModel } from "../state/CommonDataModel";
import type { Device } from "../state/Device";
import { standInName } from "../state/OnlineUser";
import type { RoomLoader } from "./RoomLoader";

const tag = "RoomBroadcast";

/** Events for the room as a whole. */
export interface RoomNews {
  onMeetingEnd(): void;
  /** A member was moved between the seats with video and those without. */
  onRoleChanged(notify: VmtgMtgmgrUpdateRoletype): void;
}

const deviceOf = (applyType: number): Device => (applyType === 0 ? "microphone" : "camera");

/** Applies the servers' pushes to the room's state, and tells the user what concerns him. */
export function roomBroadcastProxy(room: CommonDataModel, loader: RoomLoader, news: RoomNews): KVRoomEvents {
  const { members, requests, self, userHardwareState: devices, video } = room;

  /** The host has forbidden the user a device, or asks him to switch one on. */
  const tellUser = (action: ActionType) => {
    if (action === ActionType.MEMBER_AUDIO_FORBIDDEN) KVToast.show(getLocale("Room_Mic_forbid"));
    if (action === ActionType.MEMBER_VIDEO_FORBIDDEN) KVToast.show(getLocale("Room_Camera_forbid"));
    if (action === ActionType.Meeting_HostInviteAudio) devices.change({ isMicInvited: self.hasAudioAuth });
    if (action === ActionType.Meeting_HostInviteVideo) devices.change({ isCameraInvited: self.hasVideoAuth });
  };

  return ofMeeting(room, {
    onUpdateMeetingMemeberMedia({ member, memberFAuthority: authority, rescode }) {
      members.getUser(member)?.change({ authority });
      if (member === self.userId && !self.isHost) tellUser(rescode);
    },

    onMeetingOperateMediaInvite({ member, inviteType, operateType }) {
      if (!self.isHost || operateType !== 0) return;
      const name = members.getUser(member)?.userName ?? standInName(member);
      const answer = getLocale(inviteType === 1 ? "Media_Will_Open_Video" : "Media_Will_Open_Audio");
      KVToast.showInQueue(`${name} ${answer}`);
    },

    onOwnerChanged: ({ member }) => room.markHostDidChange(member),

    onRoletypeChanged(notify) {
      news.onRoleChanged(notify);
      unawaited(loader.refreshData(), tag);
    },

    onMeetingEnd({ meetingid }) {
      if (room.isThisMeeting(meetingid)) news.onMeetingEnd();
    },

    onPersonShareStatusChanged: ({ uid, operType, memberFStatus }) =>
      room.updateShareStatus(memberFStatus, uid, operType === 0),

    onUpdateAllMeetingMemberMedia({ memberFAuthority }) {
      const { isMicOff, isCameraOff } = devices;
      const { isAudioChanged, isVideoChanged } = room.setAllFAthority(memberFAuthority);
      if (self.isHost) return;
      const { allowAudio, allowVideo } = room.rights;
      if (isAudioChanged) {
        if (allowAudio) KVToast.show(getLocale("Room_All_micro_on"));
        else if (!isMicOff) KVToast.show(getLocale("Room_All_micro_off"));
      } else if (isVideoChanged) {
        if (allowVideo) KVToast.show(getLocale("Room_All_camera_on"));
        else if (!isCameraOff) KVToast.show(getLocale("Room_All_camera_off"));
      }
    },

    onUpdateMeetingMemberShareAuthority: ({ member, memberFAuthority: authority }) =>
      members.getUser(member)?.change({ authority }),

    onMeetingHostExists: ({ description }) => KVToast.show(description),

    onMeetingLock({ opertype }) {
      const roomIsLock = opertype === 0;
      KVToast.show(getLocale(roomIsLock ? "Meeting_locked_not_join" : "Meeting_unlock_join"));
      room.change({ roomIsLock });
    },

    onMemberCallAuthRequest: ({ member, applyAction, applyType }) =>
      requests.setUserApplyStatus(member, applyAction === 1, deviceOf(applyType)),

    onApplyMemberStatusChange({ member, applyType, result }) {
      const type = Number(applyType);
      requests.setUserApplyStatus(member, true, deviceOf(type));
      if (member !== self.userId || result !== 1) return;
      if (type === 0) {
        self.giveAuthority(MemberStatusFlag.MFAudio);
        KVToast.show(getLocale("Room_Mic_apply_success"), { assetIcon: "livingRoom/tabbar_microphone_apply" });
      }
      if (type === 1) {
        self.giveAuthority(MemberStatusFlag.MFVideo);
        KVToast.show(getLocale("Room_Camera_apply_success"), { assetIcon: "livingRoom/tabbar_camera_apply" });
      }
    },

    onLayoutChange: ({ memberlist }) => video.onLayoutChanged(memberlist),
  });
}

/** Ignores pushes for other meetings. One without a meeting id is for this one; only the end must name its meeting. */
function ofMeeting(room: CommonDataModel, events: KVRoomEvents): KVRoomEvents {
  const guarded = Object.entries(events).map(([name, hear]) => [
    name,
    (notify: { meetingid?: string }) => {
      const { meetingid = "0" } = notify;
      if (meetingid === "0" || room.isThisMeeting(meetingid)) (hear as (notify: object) => void)(notify);
      else KVLogger.logInfo(`Dropped ${name} of the meeting ${meetingid}`, tag);
    },
  ]);
  return Object.fromEntries(guarded);
}
