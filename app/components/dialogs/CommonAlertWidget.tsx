import { observer } from "mobx-react-lite";
import { useId } from "react";
import { type AlertQuestion, drawAlertsWith } from "../../core/CommonAlert";
import { usePushedPage } from "../../core/navigation/PageStackView";
import styles from "./CommonAlertWidget.module.css";
import { DialogView } from "./DialogView";

interface AlertProps {
  question: AlertQuestion;
  messageId: string;
}

const CommonAlertWidget = observer(function CommonAlertWidget({ question, messageId }: AlertProps) {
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
      {content && <p id={messageId}>{content}</p>}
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

function Alert({ question }: { question: AlertQuestion }) {
  const messageId = useId();
  const { title, content, dark, barrierDismissible = true } = question;
  const look = {
    width: 240,
    borderRadius: 8,
    duration: 100,
    barrierDismissible,
    label: title || content || "",
    messageId: content ? messageId : undefined,
    ...(dark && { backgroundColor: "var(--roomBoxColor)" }),
  };
  return (
    <DialogView look={look}>
      <CommonAlertWidget question={question} messageId={messageId} />
    </DialogView>
  );
}

export function drawAlerts(): void {
  drawAlertsWith((question) => <Alert question={question} />);
}
