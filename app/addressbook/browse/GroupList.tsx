/*
 * Draws one level of the address book as a single long list, people first and then departments.
 * Tapping a person pushes his card, while tapping a department is left to the openDepartment
 * callback, so the same list serves the company's tab and the department pages. Both callbacks
 * receive the path of the group being shown, not of the row.
 */
import { LongList } from "../../components/lists/long/LongList";
import { Picture } from "../../components/pictures/Picture";
import { PersonRow } from "../../components/rows/PersonRow";
import { KVRouter } from "../../core/navigation/KVRouter";
import type { DeptMemberInfoModel, DeptMemberRelationModel, Group } from "../book/KVAddressBookModel";
import styles from "./GroupList.module.css";
import { KVAddressBookMemberWidget } from "./KVAddressBookMemberWidget";

interface GroupListProps {
  group: Group;
  /** The names from the company down to this group. */
  path: readonly string[];
  openDepartment: (department: DeptMemberRelationModel, path: readonly string[]) => void;
  onScroll?: (offset: number) => void;
}

/** The direct members of a department or the company, then its departments. */
export function GroupList({ group: { members, departments }, path, openDepartment, onScroll }: GroupListProps) {
  // The prefix keeps keys apart if a member and a department have the same id: member 4 gets
  // "member 4", department 4 gets "4". The memberId field is also what tells the two kinds of row
  // apart.
  return (
    <LongList<DeptMemberInfoModel | DeptMemberRelationModel>
      className={styles.list ?? ""}
      rows={[...members, ...departments]}
      keyOf={(row) => ("memberId" in row ? `member ${row.memberId}` : row.departmentId)}
      draw={(row) =>
        "memberId" in row ? (
          <PersonRow
            name={row.name}
            portrait={row.image}
            portraitSize={35}
            height={45}
            onTap={() => openMember(row, path)}
          />
        ) : (
          <button type="button" className={styles.department} onClick={() => openDepartment(row, path)}>
            <Picture name="addressBook/icon_address_book_point" size={6} />
            <bdi>{row.departmentName}</bdi>
            <Picture name="personal/me_right_arrow" size={12} />
          </button>
        )
      }
      onScroll={onScroll}
    />
  );
}

function openMember(member: DeptMemberInfoModel, path: readonly string[]): void {
  KVRouter.push({ draw: () => <KVAddressBookMemberWidget member={member} departmentPath={path} /> });
}
