import { observer } from "mobx-react-lite";
import { KVCheckBox } from "../../components/choices/KVCheckBox";
import { DocumentLink } from "../../components/web/DocumentLink";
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
      <DocumentLink address={KVConfig.getKestovaRegisterUrl} offline="Internet_is_not_work">
        《{getLocale("Sign_register_private_protocol")}》
      </DocumentLink>
      {getLocale("Sign_And")}
      <DocumentLink address={KVConfig.getKestovaLicenceUrl} offline="Internet_is_not_work">
        《{getLocale("Sign_protect_private_protocol")}》
      </DocumentLink>
    </p>
  );
});
