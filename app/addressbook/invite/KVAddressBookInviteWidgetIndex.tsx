/*
 * Draws the first page of the invitation: the invited and selected people, a button that pushes
 * the picker, and a button that confirms. Both pages work on the same model, so a selection made
 * in the picker appears here when the picker is gone. Confirming removes the page only if the
 * model agrees; otherwise the selection stays and the user can try again.
 */
import { observer } from "mobx-react-lite";
import { useRef } from "react";
import { MainButton } from "../../components/buttons/MainButton";
import { LongList } from "../../components/lists/long/LongList";
import { AppBarButton } from "../../components/pages/AppBarButton";
import { KVPage } from "../../components/pages/KVPage";
import { Picture } from "../../components/pictures/Picture";
import { PersonRow } from "../../components/rows/PersonRow";
import { usePushedPage } from "../../core/navigation/PageStackView";
import { signedIn } from "../../core/signedIn";
import { getLocale } from "../../core/texts/KVLocale";
import { frame } from "../../platform/frame/frame";
import { KVAddressBook } from "../book/KVAddressBook";
import type { DeptMemberInfoModel } from "../book/KVAddressBookModel";
import { NoBook } from "../book/NoBook";
import styles from "./invite.module.css";
import { openMemberTree } from "./KVAddMemberTreeWidget";
import type { KVAddressBookInviteModel } from "./KVAddressBookInviteModel";

/** The people who are invited to a meeting or selected for it, with a button to select more. */
export const KVAddressBookInviteWidgetIndex = observer(({ model }: { model: KVAddressBookInviteModel }) => {
  // Both hooks must stay above the early return for a missing book, because React needs the same
  // hooks in each render.
  const page = usePushedPage();
  // Keeps the last list while the page is covered. A ref is enough, because it is filled during
  // the render that shows it.
  const shown = useRef<readonly DeptMemberInfoModel[]>([]);
  const title = getLocale("Meeting_invite_member");
  if (!KVAddressBook.addressBookBean) {
    return (
      <KVPage title={title}>
        <NoBook />
      </KVPage>
    );
  }
  // Not updated while the picker covers it: with thousands of people, that would slow down each tap there.
  if (!page.stack.isCovered(page)) shown.current = model.selectedMemberList;
  // Counts the rows shown, so it includes people who were invited earlier, not only the new ones.
  const count = shown.current.length;
  const confirm = async () => {
    if (await model.sureAction()) page.remove();
  };
  // The confirm button is in the app bar if the frame is on the side, and in the foot otherwise,
  // never in both.
  const { isOnSide } = frame;
  return (
    <KVPage
      title={title}
      isWaiting={model.sending.isBusy}
      actions={isOnSide && <AppBarButton onTap={confirm}>{`${getLocale("Common_sure")} (${count})`}</AppBarButton>}
      head={
        <div className={styles.head}>
          <button type="button" className={styles.add} onClick={() => page.stack.push(openMemberTree(model))}>
            + {getLocale("Address_Book_Add_Members")}
          </button>
          <p className={styles.count}>
            {getLocale("Invite_already")} {count}
          </p>
        </div>
      }
      foot={
        !isOnSide && (
          <div className={styles.foot}>
            <MainButton onTap={confirm}>{`${getLocale("Common_sure")}（${count}）`}</MainButton>
          </div>
        )
      }
    >
      <LongList
        label={getLocale("Invite_already")}
        rows={shown.current}
        keyOf={({ memberId }) => memberId}
        draw={(member) => <InvitedRow model={model} member={member} />}
      />
    </KVPage>
  );
});

/**
 * Only newly selected people get a remove button. The user himself has none, since the model
 * counts him as invited even before the meeting is scheduled. A tap on it deselects the person,
 * and the row disappears with the next list.
 */
const InvitedRow = observer(({ model, member }: { model: KVAddressBookInviteModel; member: DeptMemberInfoModel }) => {
  const { name, image, uid } = member;
  return (
    <PersonRow
      name={name}
      nameMark={uid === signedIn.uid ? `(${getLocale("Meeting_Me")})` : undefined}
      portrait={image}
      portraitSize={42}
      height={65}
      buttons={
        model.statusOf(member) === "NewInvited" && (
          <button
            type="button"
            className={styles.remove}
            aria-label={`${getLocale("Meeting_remove")} ${name}`}
            onClick={() => model.changeInviteStatus(member)}
          >
            <Picture name="addressBook/icon_invite_delete" size={22} />
          </button>
        )
      }
    />
  );
});
