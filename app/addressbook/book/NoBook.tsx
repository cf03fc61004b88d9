import { observer } from "mobx-react-lite";
import { Waiting } from "../../components/motion/Waiting";
import { KVNoDataWidget } from "../../components/pages/KVNoDataWidget";
import { KVAddressBook } from "./KVAddressBook";
import styles from "./NoBook.module.css";

/** Stands in place of the address book while the first load runs, and says why if there is none. */
export const NoBook = observer(function NoBook() {
  const { missing } = KVAddressBook;
  if (missing) return <KVNoDataWidget text={missing} />;
  return (
    <div className={styles.waiting}>
      <Waiting />
    </div>
  );
});
