import { observer } from "mobx-react-lite";
import { named } from "../../../components/buttons/named";
import { OlvyDialog } from "../../../components/dialogs/OlvyDialog";
import { KVScrollbar } from "../../../components/lists/KVScrollbar";
import { Picture } from "../../../components/pictures/Picture";
import { invitationText } from "../../../components/share/invitationText";
import { unawaited } from "../../../core/log/KVLogger";
import { type Doors, openDoor } from "../../../core/navigation/doors";
import type { PageStack } from "../../../core/navigation/PageStack";
import { KVMeetingRoomReport } from "../../../core/reports/KVMeetingRoomReport";
import { getLocale } from "../../../core/texts/KVLocale";
import { KVMeetingRoomUtil } from "../../core/KVMeetingRoomUtil";
import { useRoomController } from "../../core/RoomProvider";
import { RoomBox } from "../RoomBox";
import { InvitationTargets } from "./InvitationTargets";
import styles from "./InviteSheet.module.css";

type Invitation = Doors["inviteSheet"];

/** The numbers used by the analytics. */
const shareTypes = { wechat: 1, qq: 2, dingtalk: 3, copy: 4 };

/**
 * Shows the invitation to the open meeting and the ways to send it. It stays open, so that the user can send it several
 * times.
 */
export function openInviteSheet(invitation: Invitation, context: PageStack): undefined {
  const look = { label: getLocale("Meeting_invite_member"), backgroundColor: "none", duration: 150 };
  OlvyDialog.show(() => <InviteSheet {...invitation} />, look, context);
}

const InviteSheet = observer(function InviteSheet(invitation: Invitation) {
  const { meetingData, meetingUrl } = invitation;
  const isVertical = KVMeetingRoomUtil.isVertical();
  return (
    <RoomBox title={getLocale("Meeting_invite_member")} width={isVertical ? 300 : 427}>
      <KVScrollbar className={styles.text}>
        <p>{invitationText(meetingData, meetingUrl)}</p>
      </KVScrollbar>
      <InvitationTargets
        {...invitation}
        className={styles.targets}
        from={5}
        onShared={(target) =>
          KVMeetingRoomReport.reportMeetingRoomInviteTypeButtonClick({ shareType: shareTypes[target] })
        }
      >
        <ColleaguesButton meetingId={meetingData.meetingId} />
      </InvitationTargets>
    </RoomBox>
  );
});

/** Opens a page over the whole room. The sheet is unchanged when that page closes. */
function ColleaguesButton({ meetingId }: { meetingId: string }) {
  const { members } = useRoomController().dataModel;
  const open = () => {
    const present = members.onlineList.map(({ userId }) => userId);
    unawaited(openDoor("addressBookInvite", { meetingId, invited: [], isOnMeeting: true, present }), "InviteSheet");
  };
  return (
    <button type="button" {...named(getLocale("Address_Book_Invite"))} onClick={open}>
      <Picture name="livingRoom/share_icon_contact" />
    </button>
  );
}
