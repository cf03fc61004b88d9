import { observer } from "mobx-react-lite";
import { Fragment } from "react";
import { AppBarButton } from "../../components/pages/AppBarButton";
import { KVPage } from "../../components/pages/KVPage";
import { Picture } from "../../components/pictures/Picture";
import { KVRouter } from "../../core/navigation/KVRouter";
import { getLocale } from "../../core/texts/KVLocale";
import type { DeptMemberRelationModel } from "../book/KVAddressBookModel";
import { GroupList } from "./GroupList";
import styles from "./KVAddressBookDepartmentWidget.module.css";

interface DepartmentProps {
  department: DeptMemberRelationModel;
  /** The names from the company down to this department. */
  path: readonly string[];
}

/** The page is named by its level, so that the path can lead back to it. Department names may not be unique. */
export function openDepartment(department: DeptMemberRelationModel, above: readonly string[]): void {
  const path = [...above, department.departmentName];
  KVRouter.push({
    name: pageAt(above.length),
    draw: () => <KVAddressBookDepartmentWidget department={department} path={path} />,
  });
}

const pageAt = (level: number) => `department ${level}`;

/** One department of the company, with the path to it. */
const KVAddressBookDepartmentWidget = observer(function KVAddressBookDepartmentWidget({
  department,
  path,
}: DepartmentProps) {
  return (
    <KVPage
      title={department.departmentName}
      actions={<AppBarButton onTap={KVRouter.popToRoot}>{getLocale("User_close")}</AppBarButton>}
      head={<DepartmentPath path={path} />}
      className={styles.content}
    >
      <GroupList group={department} path={path} openDepartment={openDepartment} />
    </KVPage>
  );
});

/** Scrolled to its end at first, which is the current department. */
function DepartmentPath({ path }: { path: readonly string[] }) {
  return (
    <nav
      ref={(strip) => {
        if (strip) strip.scrollLeft = strip.scrollWidth;
      }}
      className={styles.path}
    >
      {path.slice(0, -1).map((name, level) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the path never changes
        <Fragment key={level}>
          <button type="button" onClick={() => (level === 0 ? KVRouter.popToRoot() : KVRouter.popUntil(pageAt(level)))}>
            <bdi>{name}</bdi>
          </button>
          <Picture name="addressBook/icon_address_book_right_arrow" size={8} />
        </Fragment>
      ))}
      <bdi aria-current="page">{path.at(-1)}</bdi>
    </nav>
  );
}
