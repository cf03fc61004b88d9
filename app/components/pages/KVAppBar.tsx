import { observer } from "mobx-react-lite";
import type { ReactNode } from "react";
import { headingId, usePushedPage } from "../../core/navigation/PageStackView";
import { getLocale } from "../../core/texts/KVLocale";
import { named } from "../buttons/named";
import { useInert } from "../motion/useInert";
import { Picture } from "../pictures/Picture";
import styles from "./KVAppBar.module.css";

export interface KVAppBarProps {
  title: string;
  /** Buttons at the right end. */
  actions?: ReactNode;
  /** What the back button does, if not to close the page. */
  leadingPress?: (() => void) | undefined;
  needSepLine?: boolean;
  /** "Cancel" in place of the arrow. */
  showCancel?: boolean;
  /** Blocks the actions, but not the back button. */
  isWaiting?: boolean;
}

/** The bar at the top of a page: a back button, the title and some actions. */
export const KVAppBar = observer(function KVAppBar({
  title,
  actions,
  leadingPress,
  needSepLine = true,
  showCancel = false,
  isWaiting = false,
}: KVAppBarProps) {
  const page = usePushedPage();
  const held = useInert<HTMLDivElement>(isWaiting);
  return (
    <header className={needSepLine ? `${styles.bar} ${styles.line}` : styles.bar}>
      <button
        type="button"
        className={showCancel ? `${styles.lead} ${styles.cancel}` : styles.lead}
        onClick={leadingPress ?? (() => page.remove())}
        {...(!showCancel && named(getLocale("Control_back")))}
      >
        {showCancel ? getLocale("Cancel") : <Picture name="base/icon_back" size={40} />}
      </button>
      {title ? (
        <h1 id={headingId(page)} className={styles.title}>
          {title}
        </h1>
      ) : (
        <i />
      )}
      <div className={styles.actions} {...held}>
        {actions}
      </div>
    </header>
  );
});
