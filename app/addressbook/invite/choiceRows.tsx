/*
 * Draws the picker's two kinds of rows, people and groups. Each row asks the invite model for its
 * status while it renders, and a tap goes back to the model, so the rows keep no state of their
 * own. As observers they are drawn again when a status changes. Whether a department is open is
 * kept apart from the selection, in the tree.
 */
import { observer } from "mobx-react-lite";
import { Picture } from "../../components/pictures/Picture";
import type { PictureName } from "../../components/pictures/pictures";
import { PersonRow } from "../../components/rows/PersonRow";
import { getLocale } from "../../core/texts/KVLocale";
import type { DeptMemberInfoModel, DeptMemberRelationModel, Group } from "../book/KVAddressBookModel";
import styles from "./choiceRows.module.css";
import type { KVAddressBookInviteModel, KVInviteStatus } from "./KVAddressBookInviteModel";
import type { MemberTree } from "./MemberTree";

/**
 * People in the meeting look the same as invited ones. The `Record` type demands a picture for
 * each status, so a new status cannot be forgotten here.
 */
const marks: Record<KVInviteStatus, PictureName> = {
  NotInvited: "addressBook/icon_unselected",
  NewInvited: "addressBook/icon_selected",
  Invited: "addressBook/icon_invited",
  InOnMeeting: "addressBook/icon_invited",
};

const Mark = ({ status }: { status: KVInviteStatus }) => <Picture name={marks[status]} size={22} />;

/** Whether taps cannot change it. */
const isFixed = (status: KVInviteStatus) => status === "Invited" || status === "InOnMeeting";

interface MemberRowProps {
  model: KVAddressBookInviteModel;
  member: DeptMemberInfoModel;
  /** His department, in search results. */
  label?: string;
}

/** A person who can be invited. */
export const MemberRow = observer(function MemberRow({ model, member, label }: MemberRowProps) {
  // Only the status disables the row. A person without an account, with the uid "0", gets a note
  // after his name but can still be selected.
  const status = model.statusOf(member);
  return (
    <PersonRow
      name={member.name}
      nameMark={member.uid === "0" ? `(${getLocale("Address_Book_Need_Activate")})` : undefined}
      secondLine={label}
      portrait={member.image}
      portraitSize={label === undefined ? 35 : 42}
      height={label === undefined ? 50 : 60}
      mark={<Mark status={status} />}
      isChosen={status !== "NotInvited"}
      disabled={isFixed(status)}
      onTap={() => model.changeInviteStatus(member)}
    />
  );
});

interface GroupRowProps {
  model: KVAddressBookInviteModel;
  tree: MemberTree;
  /**
   * Must be an object from the current book, because the model looks up its status by identity. An
   * unknown group counts as `Invited` and could not be tapped.
   */
  group: Group;
  label: string;
  /**
   * The same object as `group` in a department's row. It is absent for the whole company, which
   * therefore has no button to expand it.
   */
  department?: DeptMemberRelationModel | undefined;
}

/** A department or the whole company. One button selects everybody in it, the other one expands it. */
export const GroupRow = observer(function GroupRow({ model, tree, group, label, department }: GroupRowProps) {
  // A group is checked only if nobody in it is left to select. There is no sign for a partly
  // selected group.
  const status = model.groupStatusOf(group);
  const isExpanded = department && tree.isExpanded(department);
  return (
    <div className={styles.group}>
      {/* biome-ignore lint/a11y/useSemanticElements: a native checkbox would look different from the others here */}
      <button
        type="button"
        role="checkbox"
        aria-checked={status !== "NotInvited"}
        disabled={isFixed(status)}
        className={styles.choose}
        onClick={() => model.changeGroupStatus(group)}
      >
        <Mark status={status} />
        <bdi>{label}</bdi>
      </button>
      {department && [...department.members, ...department.departments].length > 0 && (
        <button
          type="button"
          className={styles.open}
          aria-expanded={isExpanded}
          aria-label={label}
          onClick={() => tree.toggle(department)}
        >
          <Picture name="base/arrow_down" size={12} />
        </button>
      )}
    </div>
  );
});
