import { observer } from "mobx-react-lite";
import { type ReactNode, useState } from "react";
import { MainButton } from "../../components/buttons/MainButton";
import { KVPage } from "../../components/pages/KVPage";
import { mayAct } from "../../core/ClickUtil";
import { KVToast } from "../../core/KVToast";
import { OneAtATime } from "../../core/OneAtATime";
import { getLocale } from "../../core/texts/KVLocale";
import type { TextKey } from "../../core/texts/KVLocaleEn";
import styles from "./StepPage.module.css";

interface StepPageProps {
  title: TextKey;
  action: TextKey;
  isReady: boolean;
  /** Sends the user's input. Further taps are ignored until it is done. */
  onNext: () => Promise<void>;
  children: ReactNode;
}

/** A page with one question and a button that leads on. */
export const StepPage = observer(function StepPage({ title, action, isReady, onNext, children }: StepPageProps) {
  const [sending] = useState(() => new OneAtATime());
  const next = () =>
    sending.run(async () => {
      if (isReady && mayAct({ offline: "Internet_is_not_work" })) await KVToast.whileWaiting(onNext());
    });
  return (
    <KVPage title={getLocale(title)} className={styles.page}>
      <form
        className={styles.form}
        onSubmit={(event) => {
          event.preventDefault();
          void next();
        }}
      >
        {children}
        <MainButton disabled={!isReady} onTap={next}>
          {getLocale(action)}
        </MainButton>
      </form>
    </KVPage>
  );
});
