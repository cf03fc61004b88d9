import { reaction } from "mobx";
import { OlvyDialog } from "../../../components/dialogs/OlvyDialog";
import { invitationText } from "../../../components/share/invitationText";
import type { Doors } from "../../../core/navigation/doors";
import { getLocale } from "../../../core/texts/KVLocale";
import type { KVAbsActionCmd } from "../../actions/KVActionInvoker";
import { prepareInvitation } from "../../actions/showInviteMember";
import { InvitationTargets } from "./InvitationTargets";
import styles from "./KVShareWidget.module.css";

/** Slides the invitation in from the right. It closes when any share starts or ends. */
export const showSharePopover: KVAbsActionCmd = async (room) => {
  const invitation = await prepareInvitation(room);
  if (!invitation) return;
  const { share } = room.dataModel;
  const popover = OlvyDialog.show(
    () => <KVShareWidget {...invitation} />,
    {
      label: getLocale("Meeting_invite_member"),
      gravity: "right",
      gravityAnimationEnable: true,
      duration: 300,
      backgroundColor: "none",
      barrierColor: "none",
      dismissCallBack: () => stop(),
    },
    room.context,
  );
  const stop = reaction(
    () => [share.shareUid, share.kind].join(),
    () => popover.remove(),
  );
};

function KVShareWidget(invitation: Doors["inviteSheet"]) {
  return (
    <div className={styles.popover}>
      <h2>{getLocale("Meeting_invite_member")}</h2>
      <p>{invitationText(invitation.meetingData, invitation.meetingUrl)}</p>
      <InvitationTargets {...invitation} className={styles.targets} from={6} />
    </div>
  );
}
