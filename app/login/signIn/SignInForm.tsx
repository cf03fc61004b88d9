import { observer } from "mobx-react-lite";
import type { ReactNode } from "react";
import { MainButton } from "../../components/buttons/MainButton";
import { getLocale } from "../../core/texts/KVLocale";
import { KVPrivacyDescriptionWidget } from "./KVPrivacyDescriptionWidget";
import type { SignIn } from "./SignIn";
import styles from "./SignInForm.module.css";

interface SignInFormProps {
  signIn: SignIn;
  isReady: boolean;
  onSignIn: () => void;
  /** The fields. */
  children: ReactNode;
  /** Help for users who cannot fill in the fields, such as a link for a forgotten password. */
  help?: ReactNode;
}

/** One tab of the login page: its fields, the button and the terms. */
export const SignInForm = observer(function SignInForm({ signIn, isReady, onSignIn, children, help }: SignInFormProps) {
  const { isBusy, isAgreed } = signIn;
  return (
    <div className={styles.form}>
      <div className={styles.fields} data-veiled={isBusy}>
        {children}
      </div>
      <div className={styles.help} data-veiled={isBusy}>
        {help}
      </div>
      <MainButton disabled={!isReady} isBusy={isBusy} onTap={onSignIn}>
        {getLocale(isBusy ? "Login_loading_tips" : "Sign_login")}
      </MainButton>
      <div data-veiled={isBusy}>
        <KVPrivacyDescriptionWidget isChecked={isAgreed} onChanged={(isChecked) => signIn.agree(isChecked)} />
      </div>
    </div>
  );
});
