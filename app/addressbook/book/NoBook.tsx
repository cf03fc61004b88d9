import { observer } from "mobx-react-lite";
import { Waiting } from "../../components/motion/Waiting";
import { KVNoDataWidget } from "../../components/pages/KVNoDataWidget";
import { KVAddressBook } from "./KVAddressBook";
import styles from "./NoBook.module.css";

/** Shown if there is no address book: a spinner during the first load, then the reason. */
export const NoBook = observer(function NoBook() {
  const { missing } = KVAddressBook;
  if (missing) return <KVNoDataWidget text={missing} />;
  return (
    <div className={styles.waiting}>
      <Waiting />
    </div>
  );
});
