import { observer } from "mobx-react-lite";
import { useEffect } from "react";
import { showMeetingDialog, showMeetingDialogBottom } from "../../../components/dialogs/meetingDialogs";
import type { PageStack } from "../../../core/navigation/PageStack";
import { usePushedPage } from "../../../core/navigation/PageStackView";
import { getLocale } from "../../../core/texts/KVLocale";
import { KVActionInvoker } from "../../actions/KVActionInvoker";
import { KVActionCmdFullScreen } from "../../actions/viewCommands";
import { KVMeetingRoomUtil } from "../../core/KVMeetingRoomUtil";
import { useRoomController } from "../../core/RoomProvider";
import type { OnlineUser } from "../../core/state/OnlineUser";
import { ActionItem, ActionItems } from "../ActionItem";
import { RoomBox } from "../RoomBox";

/** Opens what the user may do with a member whose video he sees, or with himself. */
export function openMemberSheet({ uid }: { uid: string }, context: PageStack): undefined {
  const show = KVMeetingRoomUtil.isVertical() ? showMeetingDialogBottom : showMeetingDialog;
  show(() => <KVMemberActionDialog uid={uid} />, context, { label: getLocale("Meeting_more") });
}

const KVMemberActionDialog = observer(function KVMemberActionDialog({ uid }: { uid: string }) {
  const page = usePushedPage();
  const usr = useRoomController().dataModel.members.getUser(uid);
  const hasLeft = !usr;
  useEffect(() => {
    if (hasLeft) page.remove();
  }, [hasLeft, page]);
  return (
    usr && (
      <RoomBox
        title={usr.isSelf ? getLocale("Sign_tab_me") : usr.userName}
        width={KVMeetingRoomUtil.isVertical() ? undefined : 450}
      >
        <ActionItems columns={4}>
          <FullScreenItem usr={usr} />
        </ActionItems>
      </RoomBox>
    )
  );
});

const FullScreenItem = observer(function FullScreenItem({ usr }: { usr: OnlineUser }) {
  const page = usePushedPage();
  const room = useRoomController();
  const { self, video, share } = room.dataModel;
  if (share.isSharing || usr.isPhoneUser) return null;
  const isFull = video.fullScreenId === usr.userId;
  const toggle = () => {
    KVActionInvoker.invokeCmd(KVActionCmdFullScreen(isFull ? undefined : usr.userId), room);
    if (self.isHost && !usr.isSelf) page.remove();
  };
  return (
    <ActionItem
      icon={`livingRoom/actionButtons/${isFull ? "action_cancel_all_screen_icon" : "action_all_screen_icon"}`}
      text={getLocale(isFull ? "Meeting_cancel_all_screen" : "Meeting_all_screen")}
      onSelect={toggle}
    />
  );
});
