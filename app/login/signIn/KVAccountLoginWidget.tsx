import { observer } from "mobx-react-lite";
import { useRef } from "react";
import { KVTextField } from "../../components/fields/KVTextField";
import { getLocale } from "../../core/texts/KVLocale";
import { KVLoginUtil } from "../KVLoginUtil";
import { openFindPassword } from "../password/KVFindPasswordWidget";
import { PageType } from "../password/PageType";
import type { AccountLogin } from "./AccountLogin";
import styles from "./KVAccountLoginWidget.module.css";
import type { SignIn } from "./SignIn";
import { SignInForm } from "./SignInForm";

async function findPassword(): Promise<void> {
  if (!(await KVLoginUtil.needPermission())) openFindPassword(PageType.PAGE_FIND_PASSWORD);
}

/** Signs in with account and password. */
export const KVAccountLoginWidget = observer(function KVAccountLoginWidget({
  login,
  signIn,
}: {
  login: AccountLogin;
  signIn: SignIn;
}) {
  const passwordField = useRef<HTMLInputElement>(null);
  const { account, password, isReady } = login;
  const enter = () => login.signIn();
  const forgotten = (
    <button type="button" className={styles.forgotten} onClick={findPassword}>
      {getLocale("Forget_psd")}
    </button>
  );
  return (
    <SignInForm signIn={signIn} isReady={isReady} onSignIn={enter} help={forgotten}>
      <KVTextField
        className={styles.field}
        value={account}
        onChanged={(account) => login.change({ account })}
        hintText={getLocale("Sign_login_email_or_phone_hint")}
        keyboardType="email"
        autoComplete="username"
        inputAction="next"
        onFieldSubmitted={() => passwordField.current?.focus()}
        textAlign="left"
        needBottomLine
      />
      <KVTextField
        ref={passwordField}
        className={styles.field}
        value={password}
        onChanged={(password) => login.change({ password })}
        hintText={getLocale("Sign_login_psd_hint")}
        autoComplete="current-password"
        inputAction="done"
        onFieldSubmitted={() => isReady && enter()}
        textAlign="left"
        obscureText
        needBottomLine
      />
    </SignInForm>
  );
});
