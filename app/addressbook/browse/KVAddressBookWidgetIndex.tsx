/*
 * Shows the company's header with its top level of people and departments, or NoBook as long as
 * there is no book. It starts no load itself but follows KVAddressBook, so a stored book can
 * appear first and be replaced when a newer one arrives. Departments open as pages of their own.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { ScrollerContext } from "../../components/lists/long/ScrollerContext";
import { CollapsingTitle } from "../../components/pages/CollapsingTitle";
import { KVNoDataWidget } from "../../components/pages/KVNoDataWidget";
import { Avatar } from "../../components/pictures/Avatar";
import { Picture } from "../../components/pictures/Picture";
import { getLocale } from "../../core/texts/KVLocale";
import { KVAddressBook } from "../book/KVAddressBook";
import type { KVAddressBookBean } from "../book/KVAddressBookModel";
import { NoBook } from "../book/NoBook";
import { GroupList } from "./GroupList";
import { openDepartment } from "./KVAddressBookDepartmentWidget";
import styles from "./KVAddressBookWidgetIndex.module.css";

/** The home tab with the company's address book. */
export const KVAddressBookWidgetIndex = observer(function KVAddressBookWidgetIndex() {
  // State instead of a ref: the element exists only after the first render, and setting it renders
  // again, which passes it on through the context.
  const [scroller, setScroller] = useState<HTMLElement | null>(null);
  // Read here and not in the function below, which CollapsingTitle calls outside this component's
  // own render, where the observer would not track it.
  const { addressBookBean: book } = KVAddressBook;
  return (
    <CollapsingTitle title={getLocale("Sign_tab_contact")}>
      {(onScroll) => (
        <div ref={setScroller} className={styles.content}>
          <ScrollerContext value={scroller}>
            {book ? <CompanyWidget book={book} onScroll={onScroll} /> : <NoBook />}
          </ScrollerContext>
        </div>
      )}
    </CollapsingTitle>
  );
});

/** The company's header scrolls with the list, because in landscape it would take most of the space. */
function CompanyWidget({ book, onScroll }: { book: KVAddressBookBean; onScroll: (offset: number) => void }) {
  // The path begins with the company's name alone, at level 0, so a department opened from here is
  // at level 1.
  const { companyName, companyLogo, companySize, members, departments } = book;
  return (
    <>
      <header className={styles.company}>
        <Picture name="base/icon_address_book_bg" className={styles.ground} />
        <Avatar url={companyLogo} size={70} standIn="addressBook/icon_organization_default" />
        <div className={styles.words}>
          <h2>
            <bdi>{companyName}</bdi>
          </h2>
          <p>
            {companySize}
            {getLocale("Meeting_man")}
          </p>
        </div>
      </header>
      {members.length + departments.length === 0 ? (
        <KVNoDataWidget text="Address_Book_Function_No_Use" />
      ) : (
        <GroupList group={book} path={[companyName]} openDepartment={openDepartment} onScroll={onScroll} />
      )}
    </>
  );
}
