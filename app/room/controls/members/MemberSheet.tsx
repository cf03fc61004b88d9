import { observer } from "mobx-react-lite";
import { useEffect, useRef, useState } from "react";
import { KVBackgroundButton } from "../../../components/buttons/KVBackgroundButton";
import { BottomSheet, showBottomSheet } from "../../../components/dialogs/BottomSheet";
import { showMeetingDialog, showMeetingDialogBottom } from "../../../components/dialogs/meetingDialogs";
import { KVDialogUtils } from "../../../components/readyDialogs/KVDialogUtils";
import { mayAct } from "../../../core/ClickUtil";
import type { PageStack } from "../../../core/navigation/PageStack";
import { usePushedPage } from "../../../core/navigation/PageStackView";
import { getLocale } from "../../../core/texts/KVLocale";
import { KVMeetingRoomUtil } from "../../core/KVMeetingRoomUtil";
import { useRoomController } from "../../core/RoomProvider";
import type { OnlineUser } from "../../core/state/OnlineUser";
import { ActionItem, ActionItems } from "../ActionItem";
import { RoomBox } from "../RoomBox";
import styles from "./MemberSheet.module.css";
import { type MemberSheetFacts, memberItems } from "./memberItems";
import { reportMemberAction } from "./reportMemberAction";

/** Opens the actions for a member in the videos, or for the user himself. */
export function openMemberSheet({ uid }: { uid: string }, context: PageStack): undefined {
  const show = KVMeetingRoomUtil.isVertical() ? showMeetingDialogBottom : showMeetingDialog;
  show(() => <SheetInRoom uid={uid} />, context, { label: getLocale("Meeting_more") });
}

/** The same for a member in the member list. */
export function openMemberSheetOfList({ userId }: OnlineUser, context: PageStack): void {
  showBottomSheet(() => <SheetInList uid={userId} />, { label: getLocale("Meeting_more") }, context);
}

const SheetInRoom = observer(function SheetInRoom({ uid }: { uid: string }) {
  const member = useMember(uid);
  return (
    member && (
      <RoomBox title={titleOf(member)} width={KVMeetingRoomUtil.isVertical() ? undefined : 450}>
        <MemberActions member={member} />
      </RoomBox>
    )
  );
});

const SheetInList = observer(function SheetInList({ uid }: { uid: string }) {
  const member = useMember(uid);
  return (
    member && (
      <BottomSheet title={<bdi>{titleOf(member)}</bdi>}>
        <MemberActions member={member} isInList />
      </BottomSheet>
    )
  );
});

const titleOf = (member: OnlineUser) => (member.isSelf ? getLocale("Sign_tab_me") : member.userName);

/** Closes the sheet when its member leaves. He is still shown while it closes. */
function useMember(uid: string): OnlineUser | undefined {
  const page = usePushedPage();
  const { members } = useRoomController().dataModel;
  const [member] = useState(() => members.getUser(uid));
  const hasLeft = !member || members.getUser(uid) !== member;
  useEffect(() => {
    if (hasLeft) page.remove();
  }, [hasLeft, page]);
  return member;
}

const MemberActions = observer(function MemberActions({
  member,
  isInList = false,
}: {
  member: OnlineUser;
  isInList?: boolean;
}) {
  const page = usePushedPage();
  const ordered = useRef(false);
  const sheet = { room: useRoomController(), member, isInList, close: () => page.remove(), ordered };
  const items = memberItems(sheet);
  return (
    <>
      <ActionItems columns={Math.max(3, Math.ceil(items.length / 2))}>
        {items.map(({ id, text, onTap, ...look }) => (
          <ActionItem key={id} text={getLocale(text)} onSelect={onTap} {...look} />
        ))}
      </ActionItems>
      {member.isSelf && (
        <KVBackgroundButton className={styles.rename} onTap={() => rename(sheet)}>
          {getLocale("Meeting_modify_screen_name")}
        </KVBackgroundButton>
      )}
    </>
  );
});

/** Lets the user change his name in this meeting. */
function rename(sheet: MemberSheetFacts): void {
  if (!mayAct({ offline: "Internet_is_not_work" })) return;
  sheet.close();
  const { room, member } = sheet;
  const onCheckNameIsValid = (name: string, dialog: { remove(): void }) => {
    reportMemberAction(sheet, 4, { originName: member.userName, modifyName: name });
    room.loader.setChatRoomNick(name);
    dialog.remove();
  };
  KVDialogUtils.showModifyNick({ defaultName: member.userName, toastGravity: 2, onCheckNameIsValid }, room.context);
}
