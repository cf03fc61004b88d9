import { observer } from "mobx-react-lite";
import { OlvyDialog } from "../components/dialogs/OlvyDialog";
import { DocumentLink } from "../components/web/DocumentLink";
import { ClickUtil } from "../core/ClickUtil";
import { KVConfig } from "../core/KVConfig";
import { KVToast } from "../core/KVToast";
import { usePushedPage } from "../core/navigation/PageStackView";
import { LocalDataManager } from "../core/preferences/LocalDataManager";
import { getLocale } from "../core/texts/KVLocale";
import { exitApp } from "../platform/backKey";
import { SDKInitialize } from "../session/SDKInitialize";
import styles from "./PrivacyAlertWidget.module.css";

/** Going back never closes the question. Twice within a second leaves the app. */
function willExit(): false {
  if (ClickUtil.isFastClick("leave_app")) exitApp();
  else KVToast.show(getLocale("Meeting_click_again_exit"));
  return false;
}

/** Asks a new user for his consent to the terms. Until then, most of the phone's SDKs do not start. */
export const PrivacyAlertWidget = {
  showPrivacyAlert(): void {
    OlvyDialog.show(() => <PrivacyAlertView />, {
      borderRadius: 8,
      barrierDismissible: false,
      mayPop: willExit,
      label: getLocale("Meeting_register_private_protocol"),
    });
  },
};

const PrivacyAlertView = observer(function PrivacyAlertView() {
  const dialog = usePushedPage();
  const agree = () => {
    dialog.remove();
    LocalDataManager.localDataManager.setPrivacyAlertHadShown();
    void SDKInitialize.initLaunch();
  };
  return (
    <div className={styles.consent}>
      <h2>{getLocale("Meeting_register_private_protocol")}</h2>
      <p>
        {getLocale("Meeting_app_description")}
        <DocumentLink address={KVConfig.getKestovaRegisterUrl} offline="Sign_bad_network">
          {getLocale("Meeting_register_protocol")}
        </DocumentLink>
        {getLocale("Sign_And")}
        <DocumentLink address={KVConfig.getKestovaLicenceUrl} offline="Sign_bad_network">
          {getLocale("Meeting_private_protocol")}
        </DocumentLink>
        {getLocale("Meeting_agree_use")}
      </p>
      <footer>
        <button type="button" onClick={() => KVToast.show(getLocale("Meeting_agree_continue_use"))}>
          {getLocale("Cancel")}
        </button>
        <button type="button" className={styles.agree} onClick={agree}>
          {getLocale("Normal_agree")}
        </button>
      </footer>
    </div>
  );
});
