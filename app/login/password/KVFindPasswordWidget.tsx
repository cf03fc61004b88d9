import { observer } from "mobx-react-lite";
import { useState } from "react";
import { KVTextField } from "../../components/fields/KVTextField";
import { KVToast } from "../../core/KVToast";
import { KVRouter } from "../../core/navigation/KVRouter";
import { usePushedPage } from "../../core/navigation/PageStackView";
import { getLocale } from "../../core/texts/KVLocale";
import { sendCode, withOwnCode } from "../codes/accountCodes";
import { userCountry } from "../codes/userCountry";
import { KVLoginUtil } from "../KVLoginUtil";
import { openVerifyCode } from "./KVVerifyCodeWidget";
import { PageType } from "./PageType";
import { StepPage } from "./StepPage";
import styles from "./StepPage.module.css";

export function openFindPassword(pageType: PageType): undefined {
  KVRouter.push({ draw: () => <KVFindPasswordWidget pageType={pageType} /> });
}

export const openModifyPassword = () => openFindPassword(PageType.PAGE_MODIFY_PASSWORD);

/** Asks for the account and has a code sent to it. */
const KVFindPasswordWidget = observer(function KVFindPasswordWidget({ pageType }: { pageType: PageType }) {
  const page = usePushedPage();
  const [typed, setTyped] = useState("");
  const given = withOwnCode(typed.trim());
  const next = async () => {
    let account = given;
    let { success, code } = await sendCode(account, pageType.useType);
    // Without "+", the number was taken for a Chinese one.
    const country = success || /[+@]/.test(given) ? undefined : await userCountry();
    if (country && country.phoneCode !== "+86") {
      account = country.phoneCode + given;
      ({ success, code } = await sendCode(account, pageType.useType));
    }
    if (!page.isOpen) return;
    if (success) openVerifyCode({ pageType, account });
    KVToast.show(success ? getLocale("Sms_success_to_send") : KVLoginUtil.getVerifyCodeTip(code), { gravity: 0 });
  };
  return (
    <StepPage title={pageType.title} action="Next_action" isReady={given !== ""} onNext={next}>
      <div className={styles.row}>
        {getLocale("User_name")}
        <KVTextField
          className={styles.field}
          label={getLocale("User_name")}
          hintText={getLocale("Sign_login_email_or_phone_hint")}
          value={typed}
          onChanged={setTyped}
          keyboardType="email"
          autoComplete="username"
          inputAction="next"
          textAlign="left"
          needBottomLine
          autofocus
        />
      </div>
    </StepPage>
  );
});
