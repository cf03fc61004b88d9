/*
 * Shows a form for a comment and an optional phone number, and sends both. A tap on the button
 * runs the submission through a guard whose busy state also makes the page show that it is
 * waiting. The page closes only when the feedback has been accepted; after a failure it stays open
 * with what was typed.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { MainButton } from "../../components/buttons/MainButton";
import { KVTextField } from "../../components/fields/KVTextField";
import { KVPage } from "../../components/pages/KVPage";
import { RowGroup } from "../../components/rows/RowGroup";
import { mayAct } from "../../core/ClickUtil";
import { KVToast } from "../../core/KVToast";
import { KVLogger } from "../../core/log/KVLogger";
import { KVRouter } from "../../core/navigation/KVRouter";
import type { Page } from "../../core/navigation/PageStack";
import { usePushedPage } from "../../core/navigation/PageStackView";
import { OneAtATime } from "../../core/OneAtATime";
import { sendFeedback } from "../../core/reports/sendFeedback";
import { signedIn } from "../../core/signedIn";
import { getLocale } from "../../core/texts/KVLocale";
import styles from "./KVFeedbackPage.module.css";

export const openFeedback = (): Page => ({ isForm: true, draw: () => <KVFeedbackPage /> });

/** Sends the user's questions and suggestions, with the app's log. */
const KVFeedbackPage = observer(function KVFeedbackPage() {
  const page = usePushedPage();
  // May stay empty, as the button looks only at the comment. The field takes digits, 11 at most.
  const [contact, setContact] = useState("");
  const [comment, setComment] = useState("");
  // Made in the state's initializer, so that all renders share one guard. A new one for each
  // render would know nothing of a submission that is still running.
  const [sending] = useState(() => new OneAtATime());

  const submit = async () => {
    if (!mayAct({ offline: "Sign_bad_network" })) return;
    // An error becomes false, so a failed request and a refused one take the same path below.
    const isTaken = await sendFeedback({ comment, contact }).catch((error) => {
      KVLogger.logError(`feedback post  error:  ${error}`);
      return false;
    });
    // Only success removes the page, since removing it loses the text. The toast follows in both
    // cases.
    if (isTaken) page.remove();
    KVToast.show(getLocale(isTaken ? "User_feedback_thank" : "User_feedback_failed"));
  };
  // Someone signed in goes back to the root page. With the uid "0", leadingPress is undefined and
  // the choice is left to KVPage.
  return (
    <KVPage
      title={getLocale("Sign_my_feedback")}
      leadingPress={signedIn.uid === "0" ? undefined : KVRouter.popToRoot}
      isWaiting={sending.isBusy}
    >
      <RowGroup>
        <KVTextField
          className={styles.contact}
          label={getLocale("User_feedback_contact_way")}
          hintText={getLocale("User_feedback_contact_way")}
          value={contact}
          onChanged={setContact}
          allow={/\d/}
          maxLength={11}
          keyboardType="tel"
          autoComplete="tel"
          inputAction="done"
          textAlign="left"
        />
      </RowGroup>
      <RowGroup>
        <KVTextField
          className={styles.comment}
          label={getLocale("Sign_my_feedback")}
          hintText={getLocale("User_feedback_input")}
          value={comment}
          onChanged={setComment}
          maxLength={200}
          maxLines={6}
          textAlign="left"
          counter="corner"
          showClearButton={false}
        />
      </RowGroup>
      <div className={styles.submit}>
        <MainButton disabled={comment === ""} onTap={() => sending.run(submit)}>
          {getLocale("User_feedback_commit")}
        </MainButton>
      </div>
    </KVPage>
  );
});
