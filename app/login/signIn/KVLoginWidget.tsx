import { when } from "mobx";
import { observer } from "mobx-react-lite";
import { KVAppBar } from "../../components/pages/KVAppBar";
import { Picture } from "../../components/pictures/Picture";
import { KVTabBar } from "../../components/tabs/KVTabBar";
import { TabController } from "../../components/tabs/TabController";
import { TabPages } from "../../components/tabs/TabPages";
import { KVRouter } from "../../core/navigation/KVRouter";
import { headingId, usePushedPage } from "../../core/navigation/PageStackView";
import { KVLoginReport } from "../../core/reports/KVLoginReport";
import { getLocale } from "../../core/texts/KVLocale";
import { KVSettingIconWidget } from "../KVLoginSettingWidget";
import { AccountLogin } from "./AccountLogin";
import { KVAccountLoginWidget } from "./KVAccountLoginWidget";
import styles from "./KVLoginWidget.module.css";
import { KVPhoneLoginWidget } from "./KVPhoneLoginWidget";
import { PhoneLogin } from "./PhoneLogin";
import { SignIn } from "./SignIn";

/** The state of the page while it is open. */
class LoginPage {
  readonly tabs = new TabController();
  readonly signIn = new SignIn();
  readonly phone = new PhoneLogin(this.signIn);
  readonly account = new AccountLogin(this.signIn);
}

export function openLoginPage(): void {
  const login = new LoginPage();
  KVLoginReport.reportLoginPageShow("2", "");
  const stopWaiting = when(
    () => login.tabs.index === 1,
    () => KVLoginReport.reportLoginPageShow("1", ""),
  );
  KVRouter.push({
    isForm: true,
    draw: () => <KVLoginWidget login={login} />,
    mayPop: () => !login.signIn.isBusy,
    dispose() {
      stopWaiting();
      login.phone.dispose();
    },
  });
}

/** Signs in with phone number and code, or with account and password. */
const KVLoginWidget = observer(function KVLoginWidget({ login }: { login: LoginPage }) {
  const { tabs, signIn, phone, account } = login;
  const page = usePushedPage();
  const labels = [getLocale("Sign_login_phone"), getLocale("Sign_login_account")];
  return (
    <div className={styles.page} data-busy={signIn.isBusy}>
      <Picture name="login/login_right_top_bg" className={styles.corner} />
      <div data-veiled={signIn.isBusy}>
        <KVAppBar title="" needSepLine={false} actions={<KVSettingIconWidget />} />
        <h1 id={headingId(page)}>Kestova</h1>
        <KVTabBar
          controller={tabs}
          tabs={labels}
          isScrollable
          tabSpacing={5}
          hasIndicator={false}
          className={styles.tabs ?? ""}
        />
      </div>
      <TabPages controller={tabs} tabs={labels}>
        <KVPhoneLoginWidget login={phone} signIn={signIn} />
        <KVAccountLoginWidget login={account} signIn={signIn} />
      </TabPages>
    </div>
  );
});
