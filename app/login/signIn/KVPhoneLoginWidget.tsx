import { observer } from "mobx-react-lite";
import { useRef } from "react";
import { KVTextField } from "../../components/fields/KVTextField";
import { Picture } from "../../components/pictures/Picture";
import { getLocale } from "../../core/texts/KVLocale";
import { chooseCountry } from "./KVCountryPhoneCodeWidget";
import styles from "./KVPhoneLoginWidget.module.css";
import type { PhoneLogin } from "./PhoneLogin";
import type { SignIn } from "./SignIn";
import { SignInForm } from "./SignInForm";

const digit = /\d/;

/** Signs in with phone number and code. */
export const KVPhoneLoginWidget = observer(function KVPhoneLoginWidget({
  login,
  signIn,
}: {
  login: PhoneLogin;
  signIn: SignIn;
}) {
  const codeField = useRef<HTMLInputElement>(null);
  const { phone, code, country, isReady, mayAsk } = login;
  const getCode = async () => {
    if (await login.getCode()) codeField.current?.focus();
  };
  const enter = () => login.signIn();
  return (
    <SignInForm signIn={signIn} isReady={isReady} onSignIn={enter}>
      <div className={styles.row}>
        <button
          type="button"
          className={styles.country}
          aria-label={`${getLocale("Meeting_select_zone")} ${country.phoneCode}`}
          onClick={() => chooseCountry(login)}
        >
          {country.phoneCode}
          <Picture name="meetting/meeting_latest_down" />
        </button>
        <KVTextField
          className={styles.field}
          value={phone}
          onChanged={(phone) => login.change({ phone })}
          hintText={getLocale("Sign_login_phone_hint")}
          keyboardType="tel"
          autoComplete="tel-national"
          inputAction="next"
          onFieldSubmitted={getCode}
          // Without its "+", an American number looks like a Chinese one.
          allow={/[\d+]/}
          maxLength={20}
          textAlign="left"
          needBottomLine
          autofocus
        />
      </div>
      <div className={styles.row}>
        <KVTextField
          ref={codeField}
          className={styles.field}
          value={code}
          onChanged={(code) => login.change({ code })}
          hintText={getLocale("Sign_login_sms_hint")}
          keyboardType="numeric"
          autoComplete="one-time-code"
          inputAction="done"
          onFieldSubmitted={() => isReady && enter()}
          allow={digit}
          maxLength={6}
          textAlign="left"
          showClearButton={false}
          needBottomLine
        />
        <button type="button" className={styles.getCode} disabled={!mayAsk} onClick={getCode}>
          <CodeButtonText login={login} />
        </button>
      </div>
    </SignInForm>
  );
});

/** A component of its own, so that only this text is redrawn each second. */
const CodeButtonText = observer(function CodeButtonText({ login: { countdown } }: { login: PhoneLogin }) {
  if (countdown.left > 0) return `${countdown.left}s`;
  return getLocale(countdown.hasRun ? "Resend_sms" : "Sign_login_get_verifycode");
});
