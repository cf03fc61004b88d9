/*
 * Shows the app's icon, version, two legal documents and a notice. It has no state of its own; the
 * texts, version and addresses are read while drawing, and each link gets the text key to use when
 * offline.
 */
import { observer } from "mobx-react-lite";
import { KVPage } from "../../components/pages/KVPage";
import { Picture } from "../../components/pictures/Picture";
import { DocumentLink } from "../../components/web/DocumentLink";
import { KVConfig } from "../../core/KVConfig";
import { getLocale } from "../../core/texts/KVLocale";
import { packageFacts } from "../../platform/device/packageFacts";
import styles from "./KVAboutWidget.module.css";

/** The app's version and its terms. */
export const KVAboutWidget = observer(function KVAboutWidget() {
  // The version and build number are joined by three hyphens: version 1.2 with build 34 would read
  // 1.2---34.
  return (
    <KVPage title={getLocale("Meeting_about_us")} needSepLine={false} className={styles.page}>
      <Picture name="base/icon_app" size={131} className={styles.icon} />
      <p className={styles.version}>{`${KVConfig.getVersion()}---${packageFacts.buildNumber}`}</p>
      <p className={styles.documents}>
        <DocumentLink address={KVConfig.getKestovaRegisterUrl} offline="Sign_bad_network">
          {getLocale("Sign_register_private_protocol")}
        </DocumentLink>
        <span aria-hidden>|</span>
        <DocumentLink address={KVConfig.getKestovaLicenceUrl} offline="Sign_bad_network">
          {getLocale("User_private_protocol")}
        </DocumentLink>
      </p>
      <small>{getLocale("Meeting_legal_notice")}</small>
    </KVPage>
  );
});
