import { observer } from "mobx-react-lite";
import { type AlertQuestion, drawAlertsWith } from "../../core/CommonAlert";
import { usePushedPage } from "../../core/navigation/PageStackView";
import styles from "./CommonAlertWidget.module.css";
import { DialogView } from "./DialogView";

const CommonAlertWidget = observer(function CommonAlertWidget({ question }: { question: AlertQuestion }) {
  const page = usePushedPage();
  const { title, content, leftButtonTitle, rightButtonTitle, cancel, confirm } = question;
  const answer = (act: (() => void) | undefined) => () => {
    if (!page.isOpen) return;
    page.remove();
    act?.();
  };
  return (
    <div className={question.dark ? `${styles.alert} ${styles.dark}` : styles.alert}>
      {title && <h2>{title}</h2>}
      {content && <p>{content}</p>}
      <div className={styles.buttons}>
        <button type="button" className={styles.cancel} onClick={answer(cancel)}>
          {leftButtonTitle}
        </button>
        <button type="button" onClick={answer(confirm)}>
          {rightButtonTitle}
        </button>
      </div>
    </div>
  );
});

export function drawAlerts(): void {
  drawAlertsWith((question) => {
    const { title, content, dark, barrierDismissible = true } = question;
    const look = { width: 240, borderRadius: 8, duration: 100, barrierDismissible, label: title || content || "" };
    return (
      <DialogView look={dark ? { ...look, backgroundColor: "var(--roomBoxColor)" } : look}>
        <CommonAlertWidget question={question} />
      </DialogView>
    );
  });
}
