import { getLocale } from "../../core/texts/KVLocale";
import { leaveFocus } from "../buttons/leaveFocus";
import { named } from "../buttons/named";
import { Picture } from "../pictures/Picture";
import styles from "./ClearButton.module.css";

/** Empties the field beside it, which keeps the focus and with it the keyboard. */
export function ClearButton({ onTap }: { onTap: () => void }) {
  return (
    <button
      type="button"
      // By keyboard, the next field is one step away.
      tabIndex={-1}
      className={styles.clear}
      {...named(getLocale("Control_clear"))}
      {...leaveFocus}
      onClick={onTap}
    >
      <Picture name="base/textfield_clear" size={20} />
    </button>
  );
}
