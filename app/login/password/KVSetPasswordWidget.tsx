import { observer } from "mobx-react-lite";
import { useState } from "react";
import { isValidPassword, longestPassword, shortestPassword } from "../../../protocol/isValidPassword";
import { PortixAcctra } from "../../bridges/PortixAcctra";
import { KVTextField } from "../../components/fields/KVTextField";
import { isEmail } from "../../core/isEmail";
import { KVToast } from "../../core/KVToast";
import { KVRouter } from "../../core/navigation/KVRouter";
import { KVAppsFlyerReporter } from "../../core/reports/KVAppsFlyerReporter";
import { KVMetricsReporter } from "../../core/reports/KVMetricsReporter";
import { getLocale } from "../../core/texts/KVLocale";
import { UserModel } from "../../session/UserModel";
import { accountOf } from "../codes/accountCodes";
import { KVLoginUtil } from "../KVLoginUtil";
import type { PageType } from "./PageType";
import { StepPage } from "./StepPage";
import styles from "./StepPage.module.css";

interface Proven {
  pageType: PageType;
  account: string;
  /** Proves that the account is the user's. */
  verifyCode: string;
}

export function openSetPassword(proven: Proven): void {
  KVRouter.push({ draw: () => <KVSetPasswordWidget {...proven} /> });
}

/** Asks for the new password. */
const KVSetPasswordWidget = observer(function KVSetPasswordWidget({ pageType, account, verifyCode }: Proven) {
  const [password, setPassword] = useState("");
  const finish = async () => {
    if (!isValidPassword(password)) KVToast.show(getLocale("Incorrect_psd_of_format"));
    else if (pageType.registers) await register({ account, password, verifyCode });
    else await changePassword({ account, password, verifyCode });
  };
  /** The dots do not show what is missing. A pasted password is also in the user's notes, so no part of it is taken. */
  const refuseEdit = () => {
    setPassword(password);
    KVToast.show(getLocale("Setting_psd_refused"), { duration: 4 });
  };
  return (
    <StepPage
      title={pageType.setTitle}
      action="determine"
      isReady={password.length >= shortestPassword}
      onNext={finish}
    >
      <div className={styles.row}>
        {getLocale("User_psd")}
        <KVTextField
          className={styles.field}
          label={getLocale("User_psd")}
          hintText={getLocale("Setting_psd_rule")}
          value={password}
          onChanged={setPassword}
          allow={/[a-zA-Z0-9]/}
          maxLength={longestPassword}
          onOverflow={refuseEdit}
          autoComplete="new-password"
          inputAction="done"
          textAlign="left"
          obscureText
          needBottomLine
          autofocus
        />
      </div>
    </StepPage>
  );
});

type NewPassword = Record<"account" | "password" | "verifyCode", string>;

/** After the change, the user must sign in with the new password. */
async function changePassword({ account, ...proven }: NewPassword): Promise<void> {
  const { success, code, message } = await PortixAcctra.modifyPasswordWithAccount({
    account: accountOf(account),
    ...proven,
  });
  if (success) {
    KVToast.show(getLocale("Success_to_change_psd"), { gravity: 0 });
    if (UserModel.userModelStore.isLogined) UserModel.userModelStore.logout();
    KVRouter.popToRoot();
  } else if (code === -1) KVToast.show(getLocale("Failed_to_change_psd"));
  else if (code === 7) KVToast.show(getLocale("Failed_to_change_psd_and_reset_psd"));
  else KVToast.show(`${getLocale("Failed_to_change_psd")},${message}`);
}

async function register({ account, password, verifyCode }: NewPassword): Promise<void> {
  const { success, code, message } = await PortixAcctra.registerAccount({ account, password, verifyCode });
  KVMetricsReporter.reportRegisterResult(code);
  if (!success) {
    KVToast.show(getLocale("Failed_to_register") + (code === -1 ? "" : message));
    return;
  }
  KVToast.show(getLocale("Success_to_register"));
  KVAppsFlyerReporter.reportRegistrationSuccess();
  const answer = await PortixAcctra.accountLogin({ account, password });
  await KVLoginUtil.finish(isEmail(account) ? "1" : "2", answer);
  // If the sign-in failed, the entry page opens, where the user can try again.
  KVRouter.popToRoot();
}
