import { observer } from "mobx-react-lite";
import { KVPage } from "../../components/pages/KVPage";
import { Picture } from "../../components/pictures/Picture";
import { openDocument } from "../../components/web/openDocument";
import { KVConfig } from "../../core/KVConfig";
import { getLocale } from "../../core/texts/KVLocale";
import { packageFacts } from "../../platform/device/packageFacts";
import styles from "./KVAboutWidget.module.css";

/** The app's version and its terms. */
export const KVAboutWidget = observer(function KVAboutWidget() {
  // A function, because the address contains the time of the tap.
  const open = (url: () => string) => () => void openDocument(url(), "Sign_bad_network");
  return (
    <KVPage title={getLocale("Meeting_about_us")} needSepLine={false} className={styles.page}>
      <Picture name="base/icon_app" size={131} className={styles.icon} />
      <p className={styles.version}>{`${KVConfig.getVersion()}---${packageFacts.buildNumber}`}</p>
      <p className={styles.documents}>
        <button type="button" onClick={open(KVConfig.getKestovaRegisterUrl)}>
          {getLocale("Sign_register_private_protocol")}
        </button>
        <span aria-hidden>|</span>
        <button type="button" onClick={open(KVConfig.getKestovaLicenceUrl)}>
          {getLocale("User_private_protocol")}
        </button>
      </p>
      <small>{getLocale("Meeting_legal_notice")}</small>
    </KVPage>
  );
});
