import { observer } from "mobx-react-lite";
import { useState } from "react";
import { KVTextField } from "../../components/fields/KVTextField";
import { KVToast } from "../../core/KVToast";
import { KVRouter } from "../../core/navigation/KVRouter";
import { usePushedPage } from "../../core/navigation/PageStackView";
import { getLocale } from "../../core/texts/KVLocale";
import { askAbout, sendCode } from "../codes/accountCodes";
import { KVLoginUtil } from "../KVLoginUtil";
import { openVerifyCode } from "./KVVerifyCodeWidget";
import { PageType } from "./PageType";
import { StepPage } from "./StepPage";
import styles from "./StepPage.module.css";

/** The result code if there is no such account. */
const unknownAccount = 4;

export function openFindPassword(pageType: PageType): undefined {
  KVRouter.push({ isForm: true, draw: () => <KVFindPasswordWidget pageType={pageType} /> });
}

export const openModifyPassword = () => openFindPassword(PageType.PAGE_MODIFY_PASSWORD);

/** Asks for the account and has a code sent to it. */
const KVFindPasswordWidget = observer(function KVFindPasswordWidget({ pageType }: { pageType: PageType }) {
  const page = usePushedPage();
  const [typed, setTyped] = useState("");
  const next = async () => {
    const ask = (account: string) => sendCode(account, pageType.useType);
    const { account, answer } = await askAbout(typed.trim(), unknownAccount, ask);
    if (!page.isOpen) return;
    const { success, code } = answer;
    if (success) openVerifyCode({ pageType, account });
    KVToast.show(success ? getLocale("Sms_success_to_send") : KVLoginUtil.getVerifyCodeTip(code), { gravity: 0 });
  };
  return (
    <StepPage title={pageType.title} action="Next_action" isReady={typed.trim() !== ""} onNext={next}>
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
