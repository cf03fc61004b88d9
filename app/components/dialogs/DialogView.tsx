import { observer } from "mobx-react-lite";
import { type CSSProperties, type ReactNode, useEffect, useLayoutEffect, useRef } from "react";
import { usePushedPage } from "../../core/navigation/PageStackView";
import { getLocale } from "../../core/texts/KVLocale";
import { isComposing } from "../../platform/isComposing";
import styles from "./DialogView.module.css";

type Gravity = "center" | "top" | "bottom" | "left" | "right" | "leftTop" | "leftBottom" | "rightTop" | "rightBottom";

export interface DialogLook {
  /** Its name for screen readers, if it has no heading. */
  label?: string;
  /** The id of the text that a screen reader reads out when the dialog opens. Only a question or a warning has one. */
  messageId?: string | undefined;
  /** Where the box stands, and from where it slides in. */
  gravity?: Gravity;
  gravityAnimationEnable?: boolean;
  width?: number;
  height?: number;
  /** Between the edges of the frame and the box, as in CSS. */
  margin?: CSSProperties["margin"];
  backgroundColor?: string;
  borderRadius?: number;
  barrierColor?: string;
  /** Whether a tap beside the box closes the dialog; a function is asked at each tap. */
  barrierDismissible?: boolean | (() => boolean);
  /** Milliseconds of the opening and closing animation. */
  duration?: number;
  /** See `Page`. */
  isForm?: boolean;
  /** Whether the user may close it by going back. Without it, he may. */
  mayPop?: () => boolean;
  /** Runs once, however the dialog closes. */
  dismissCallBack?: () => void;
}

/** Where the box stands in the frame, and from where it slides in. */
const places: Record<Gravity, { align: string; justify: string; from: string }> = {
  center: { align: "center", justify: "center", from: "0 0" },
  top: { align: "start", justify: "center", from: "0 -100%" },
  leftTop: { align: "start", justify: "start", from: "0 -100%" },
  rightTop: { align: "start", justify: "end", from: "0 -100%" },
  bottom: { align: "end", justify: "center", from: "0 100%" },
  leftBottom: { align: "end", justify: "start", from: "0 100%" },
  rightBottom: { align: "end", justify: "end", from: "0 100%" },
  left: { align: "center", justify: "start", from: "-100% 0" },
  right: { align: "center", justify: "end", from: "100% 0" },
};

/** The box of a dialog over the barrier that covers the page below. */
export const DialogView = observer(function DialogView({ look, children }: { look: DialogLook; children: ReactNode }) {
  const page = usePushedPage();
  const box = useRef<HTMLDivElement>(null);
  const { barrierDismissible = true, gravity = "center", duration = 250 } = look;
  const { align, justify, from } = places[gravity];

  useLayoutEffect(() => {
    if (!box.current?.contains(document.activeElement)) box.current?.focus({ preventScroll: true });
  }, []);

  const closeBeside = (): boolean => {
    const mayClose = typeof barrierDismissible === "function" ? barrierDismissible() : barrierDismissible;
    if (mayClose) page.remove();
    return mayClose;
  };
  useEffect(() => {
    const hear = (event: KeyboardEvent) => {
      const dialog = box.current;
      // Everything below the topmost dialog is inert.
      if (!dialog || dialog.closest("[inert]")) return;
      // The focus is lost when its element disappears, or when an on-screen keyboard closes.
      if (!dialog.contains(document.activeElement)) dialog.focus({ preventScroll: true });
      if (event.key !== "Escape" || isComposing(event)) return;
      event.stopImmediatePropagation();
      if (!closeBeside()) page.stack.back();
    };
    window.addEventListener("keydown", hear);
    return () => window.removeEventListener("keydown", hear);
  });
  const style = {
    "--time": `${duration}ms`,
    "--barrier": look.barrierColor,
    "--from": look.gravityAnimationEnable ? from : "0 0",
  } as CSSProperties;
  return (
    <div
      className={page.isOpen ? styles.dialog : `${styles.dialog} ${styles.leaving}`}
      style={style}
      // A tap beside the box does not take the focus from its field.
      onPointerDown={(event) => box.current?.contains(event.target as Node) || event.preventDefault()}
    >
      <button
        type="button"
        className={styles.barrier}
        tabIndex={-1}
        aria-label={getLocale("User_close")}
        aria-hidden={!barrierDismissible}
        onClick={closeBeside}
      />
      <div className={styles.place} style={{ alignItems: align, justifyContent: justify, padding: look.margin }}>
        {/* biome-ignore lint/a11y/useAriaPropsSupportedByRole: both take them. */}
        <div
          ref={box}
          role={look.messageId ? "alertdialog" : "dialog"}
          aria-modal
          aria-label={look.label}
          aria-describedby={look.messageId}
          tabIndex={-1}
          className={look.backgroundColor === "none" ? styles.bareBox : styles.box}
          style={{
            width: look.width,
            height: look.height,
            background: look.backgroundColor,
            borderRadius: look.borderRadius,
          }}
        >
          {children}
        </div>
      </div>
    </div>
  );
});
