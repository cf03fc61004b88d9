import { observer } from "mobx-react-lite";
import { useState } from "react";
import { CircleShapeInputView } from "../../components/fields/CircleShapeInputView";
import { mayAct } from "../../core/ClickUtil";
import { KVToast } from "../../core/KVToast";
import { KVRouter } from "../../core/navigation/KVRouter";
import { usePushedPage } from "../../core/navigation/PageStackView";
import { OneAtATime } from "../../core/OneAtATime";
import { getLocale } from "../../core/texts/KVLocale";
import { checkCode, sendCode } from "../codes/accountCodes";
import { Countdown } from "../codes/Countdown";
import { KVLoginUtil } from "../KVLoginUtil";
import { openSetPassword } from "./KVSetPasswordWidget";
import styles from "./KVVerifyCodeWidget.module.css";
import type { PageType } from "./PageType";
import { StepPage } from "./StepPage";

interface SentCode {
  pageType: PageType;
  /** The account that the code was sent to. */
  account: string;
}

export function openVerifyCode(sent: SentCode): void {
  const countdown = new Countdown();
  countdown.start();
  KVRouter.push({
    draw: () => <KVVerifyCodeWidget {...sent} countdown={countdown} />,
    dispose: () => countdown.stop(),
  });
}

/** Asks for the code. The password page replaces this one, so going back from there leads to the account. */
const KVVerifyCodeWidget = observer(function KVVerifyCodeWidget({
  pageType,
  account,
  countdown,
}: SentCode & { countdown: Countdown }) {
  const page = usePushedPage();
  const [verifyCode, setVerifyCode] = useState("");
  const next = async () => {
    if (verifyCode.length < 6) {
      KVToast.show(getLocale("Please_input_correct_sms"));
      return;
    }
    const { success, code } = await checkCode(account, verifyCode, pageType.useType);
    if (!page.isOpen) return;
    if (success) {
      openSetPassword({ pageType, account, verifyCode });
      page.remove();
    } else KVToast.show(KVLoginUtil.getVerifyCodeTip(code));
  };
  return (
    <StepPage title={pageType.title} action="Next_action" isReady={verifyCode !== ""} onNext={next}>
      <div className={styles.code}>
        <p>
          {getLocale("Sms_already_to_send")}
          <strong>{account}</strong>
        </p>
        <ResendButton pageType={pageType} account={account} countdown={countdown} />
        <CircleShapeInputView
          value={verifyCode}
          onChanged={setVerifyCode}
          label={getLocale("Sign_login_sms_hint")}
          autoFocus
        />
      </div>
    </StepPage>
  );
});

const ResendButton = observer(function ResendButton({
  pageType,
  account,
  countdown,
}: SentCode & { countdown: Countdown }) {
  const [asking] = useState(() => new OneAtATime());
  const resend = async () => {
    if (!mayAct({ offline: "Internet_is_not_work" })) return;
    const { success, code } = await KVToast.whileWaiting(sendCode(account, pageType.useType));
    if (success) countdown.start();
    KVToast.show(success ? getLocale("Sms_success_to_send") : KVLoginUtil.getVerifyCodeTip(code), { gravity: 0 });
  };
  return (
    <button type="button" disabled={asking.isBusy || countdown.left > 0} onClick={() => asking.run(resend)}>
      {countdown.left > 0 ? `${countdown.left}s` : getLocale("Resend_sms")}
    </button>
  );
});
