import { observer } from "mobx-react-lite";
import { Picture } from "../../../components/pictures/Picture";
import { PersonRow } from "../../../components/rows/PersonRow";
import { KVMeetingRoomMemberReport } from "../../../core/reports/KVMeetingRoomReport";
import { getLocale } from "../../../core/texts/KVLocale";
import { useRoomController } from "../../core/RoomProvider";
import type { OnlineUser } from "../../core/state/OnlineUser";
import { KVMicVolumeWidget } from "../../media/KVMicVolumeWidget";
import { GrantButtons } from "./GrantButtons";
import { openMemberSheetOfList } from "./MemberSheet";

interface MemberRowProps {
  member: OnlineUser;
  /** The row's index in the list. */
  place: number;
  /** Whether its list is visible. */
  isShown: boolean;
  /** Shows his requests instead of the state of his devices. */
  isForRequest: boolean;
}

/** One member in the list. */
export const MemberRow = observer(function MemberRow({ member, place, isShown, isForRequest }: MemberRowProps) {
  const room = useRoomController();
  const open = () => {
    openMemberSheetOfList(member, room.context);
    KVMeetingRoomMemberReport.reportMemberAlertShow({
      isHost: room.dataModel.self.isHost,
      isAlertTargetSelf: member.isSelf,
    });
  };
  return (
    <PersonRow
      name={member.userName}
      nameMark={member.isSelf ? `（${getLocale("Meeting_Me")}）` : undefined}
      label={member.isHost ? getLocale("Meeting_Host") : undefined}
      portrait={member.userPortrait}
      signs={!isForRequest && <DeviceSigns member={member} isShown={isShown} />}
      buttons={isForRequest && <GrantButtons member={member} place={place} />}
      onTap={open}
    />
  );
});

const DeviceSigns = observer(function DeviceSigns({ member, isShown }: Pick<MemberRowProps, "member" | "isShown">) {
  const { isPhoneUser, isRequestingCamera, isVideoOff, isRequestingMic, isAudioOff, hasAudioAuth } = member;
  return (
    <>
      {!isPhoneUser && isRequestingCamera && (
        <Picture name="livingRoom/icon_meeting_camera_apply" size={30} alt={getLocale("Room_Camera_apply")} />
      )}
      {!isPhoneUser && !isRequestingCamera && isVideoOff && (
        <Picture name="livingRoom/camera_off" size={30} alt={getLocale("Camera_off")} />
      )}
      {isRequestingMic ? (
        <Picture name="livingRoom/icon_meeting_microphone_apply" size={30} alt={getLocale("Room_Mic_apply")} />
      ) : !isAudioOff && hasAudioAuth ? (
        <Voice member={member} isShown={isShown} />
      ) : (
        <Picture name="livingRoom/list_mic_close" size={30} alt={getLocale("Meeting_micro_off")} />
      )}
    </>
  );
});

/** A view of its own, as the volume changes twice a second: only this one redraws. */
const Voice = observer(function Voice({ member, isShown }: Pick<MemberRowProps, "member" | "isShown">) {
  return <KVMicVolumeWidget volume={isShown ? member.volume : 0} size={30} isWhiteBackground />;
});
