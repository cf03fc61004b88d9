import { reaction } from "mobx";
import { observer } from "mobx-react-lite";
import { MainButton } from "../components/buttons/MainButton";
import { OlvyDialog } from "../components/dialogs/OlvyDialog";
import { unawaited } from "../core/log/KVLogger";
import { usePushedPage } from "../core/navigation/PageStackView";
import { getLocale } from "../core/texts/KVLocale";
import { AppUpdate, chooseLanguage } from "../session/AppUpdate";
import styles from "./UpgradeDialog.module.css";

/** Asks the user whether to install a newer version now or later. A forced update offers no "later". */
export function offerUpdates(): void {
  reaction(
    () => AppUpdate.offered,
    (offered) => {
      if (!offered) return;
      const { desc, isForce } = offered;
      OlvyDialog.show(() => <UpgradeView desc={desc} isForce={isForce} />, {
        width: 280,
        borderRadius: 8,
        barrierDismissible: !isForce,
        mayPop: () => false,
        dismissCallBack: () => AppUpdate.offer(undefined),
      });
    },
  );
}

const UpgradeView = observer(function UpgradeView({ desc, isForce }: { desc: string; isForce: boolean }) {
  const page = usePushedPage();
  const update = () => {
    page.remove();
    unawaited(AppUpdate.downLoadAndInstall(), "AppUpdate");
  };
  return (
    <div className={styles.upgrade}>
      <h2>{getLocale("Detected_new_version")}</h2>
      <p>{chooseLanguage(desc)}</p>
      <MainButton height={44} onTap={update}>
        {getLocale("Update_right_now")}
      </MainButton>
      {!isForce && (
        <button type="button" className={styles.later} onClick={() => page.remove()}>
          {getLocale("Ignore_update")}
        </button>
      )}
    </div>
  );
});
