import { observer } from "mobx-react-lite";
import type { ReactNode } from "react";
import { GlobalStatic } from "../../core/navigation/GlobalStatic";
import type { PageStack, PushedPage } from "../../core/navigation/PageStack";
import { usePushedPage } from "../../core/navigation/PageStackView";
import { getLocale } from "../../core/texts/KVLocale";
import { frame } from "../../platform/frame/frame";
import { named } from "../buttons/named";
import { Picture } from "../pictures/Picture";
import styles from "./BottomSheet.module.css";
import type { DialogLook } from "./DialogView";
import { OlvyDialog } from "./OlvyDialog";

interface SheetLook extends Pick<DialogLook, "barrierColor" | "dismissCallBack"> {
  /** Its name for screen readers. */
  label: string;
}

/** Slides a `BottomSheet` up from the lower edge. */
export function showBottomSheet(draw: () => ReactNode, look: SheetLook, context?: PageStack): PushedPage {
  const place = { gravity: "bottom", gravityAnimationEnable: true, backgroundColor: "none" } as const;
  return OlvyDialog.show(draw, { ...place, ...look }, context);
}

interface BottomSheetProps {
  title?: ReactNode;
  /** A cross at the right of the title closes the sheet. */
  hasCross?: boolean;
  /** Puts a button to cancel and one to confirm above the middle. Runs after the second has closed the sheet. */
  onConfirm?: () => void;
  /** Replaces the button "Cancel" below the middle; `null` for nothing. */
  foot?: ReactNode;
  /** The middle, which scrolls where the sheet has no room for it. */
  children: ReactNode;
  className?: string | undefined;
}

/** The head and the foot are always visible: the sheet is never higher than the frame. */
export const BottomSheet = observer(function BottomSheet(props: BottomSheetProps) {
  const { title, hasCross = false, onConfirm, foot, children, className = "" } = props;
  const page = usePushedPage();
  const cancel = (
    <button type="button" className={styles.cancel} onClick={() => page.remove()}>
      {getLocale("Cancel")}
    </button>
  );
  const confirm = () => {
    page.remove();
    onConfirm?.();
  };
  return (
    <div className={`${styles.sheet} ${frame.isOnSide ? styles.onSide : ""} ${className}`}>
      {(title || onConfirm) && (
        <header className={hasCross ? `${styles.head} ${styles.crossed}` : styles.head}>
          {onConfirm && cancel}
          {title && <h2>{title}</h2>}
          {hasCross && (
            <button
              type="button"
              className={styles.cross}
              {...named(getLocale("User_close"))}
              onClick={() => page.remove()}
            >
              <Picture name="base/icon_close" size={25} />
            </button>
          )}
          {onConfirm && (
            <button type="button" className={styles.confirm} onClick={confirm}>
              {getLocale("determine")}
            </button>
          )}
        </header>
      )}
      <div className={styles.middle}>{children}</div>
      {foot === undefined ? !onConfirm && <footer className={styles.foot}>{cancel}</footer> : foot}
    </div>
  );
});

interface Choice {
  words: string;
  /** The language of the words, where it is not the app's. */
  lang?: string;
  /** Runs within the tap, as the phone's file picker needs it. Then the sheet closes. */
  onTap: () => void;
}

/** A sheet with a list, from which the user picks one item. */
export function showChoices(label: string, choices: readonly Choice[], context = GlobalStatic.context): PushedPage {
  const sheet = showBottomSheet(
    () => (
      <BottomSheet>
        {choices.map(({ words, lang, onTap }) => (
          <button
            key={words}
            type="button"
            lang={lang}
            className={styles.choice}
            onClick={() => {
              onTap();
              sheet.remove();
            }}
          >
            {words}
          </button>
        ))}
      </BottomSheet>
    ),
    { label },
    context,
  );
  return sheet;
}
