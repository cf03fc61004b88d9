import { observer } from "mobx-react-lite";
import { KVCheckBox } from "../../components/choices/KVCheckBox";
import { openDocument } from "../../components/web/openDocument";
import { KVConfig } from "../../core/KVConfig";
import { getLocale } from "../../core/texts/KVLocale";
import styles from "./KVPrivacyDescriptionWidget.module.css";

interface KVPrivacyDescriptionWidgetProps {
  isChecked: boolean;
  onChanged: (isChecked: boolean) => void;
}

/** The checkbox for the terms that a user accepts when he signs in, with links to both documents. */
export const KVPrivacyDescriptionWidget = observer(function KVPrivacyDescriptionWidget({
  isChecked,
  onChanged,
}: KVPrivacyDescriptionWidgetProps) {
  return (
    <p className={styles.agreement}>
      <KVCheckBox isCheck={isChecked} onChanged={onChanged}>
        {getLocale("Read_and_agree")}
      </KVCheckBox>
      <button type="button" onClick={() => openDocument(KVConfig.getKestovaRegisterUrl(), "Internet_is_not_work")}>
        《{getLocale("Sign_register_private_protocol")}》
      </button>
      {getLocale("Sign_And")}
      <button type="button" onClick={() => openDocument(KVConfig.getKestovaLicenceUrl(), "Internet_is_not_work")}>
        《{getLocale("Sign_protect_private_protocol")}》
      </button>
    </p>
  );
});
