/*
 * Shows one person's picture and name, and the department through which the user reached him, all
 * taken from the props without a request.
 */
import { observer } from "mobx-react-lite";
import { KVPage } from "../../components/pages/KVPage";
import { Avatar } from "../../components/pictures/Avatar";
import { Picture } from "../../components/pictures/Picture";
import { getLocale } from "../../core/texts/KVLocale";
import type { DeptMemberInfoModel } from "../book/KVAddressBookModel";
import styles from "./KVAddressBookMemberWidget.module.css";

interface MemberProps {
  member: DeptMemberInfoModel;
  /** The names from the company down to the department in which the user found him. */
  departmentPath: readonly string[];
}

/** The card of a colleague. */
export const KVAddressBookMemberWidget = observer(function KVAddressBookMemberWidget({
  member: { name, image },
  departmentPath,
}: MemberProps) {
  // Only the last two names of the path appear: Company 70, Sales, East gives "Sales - East". For
  // a direct member of the company the path has one name, so the company's name stands alone.
  return (
    <KVPage title={getLocale("Address_Book_User_Information")}>
      <article className={styles.card}>
        <Picture name="addressBook/icon_address_member_bg" className={styles.ground} />
        <Avatar url={image} size={100} standIn="base/icon_avatar" />
        <h2>
          <bdi>{name}</bdi>
        </h2>
        <dl>
          <dt>{getLocale("Address_Book_Department")}</dt>
          <dd>{departmentPath.slice(-2).join(" - ")}</dd>
        </dl>
      </article>
    </KVPage>
  );
});
