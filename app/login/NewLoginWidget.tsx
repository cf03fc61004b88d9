import { observer } from "mobx-react-lite";
import { useEffect, useState } from "react";
import { buildFacts } from "../../protocol/build";
import { KvLocalPlugin } from "../bridges/KvLocalPlugin";
import { KVBackgroundButton } from "../components/buttons/KVBackgroundButton";
import { KVStatusButton } from "../components/buttons/KVStatusButton";
import { MainButton } from "../components/buttons/MainButton";
import { Picture } from "../components/pictures/Picture";
import { KVChangeLanguageDialog } from "../components/readyDialogs/KVChangeLanguageDialog";
import { KVToast } from "../core/KVToast";
import { KVLogger, unawaited } from "../core/log/KVLogger";
import { openDoor } from "../core/navigation/doors";
import { loadLate } from "../core/navigation/loadLate";
import { headingId, usePushedPage } from "../core/navigation/PageStackView";
import { isAboveIOS } from "../core/phone/iOSVersion";
import { KVAppsFlyerReporter } from "../core/reports/KVAppsFlyerReporter";
import { KVLoginReport } from "../core/reports/KVLoginReport";
import { getLocale } from "../core/texts/KVLocale";
import { SupportedLanguage } from "../core/texts/SupportedLanguage";
import { isAndroid } from "../platform/device/platformKind";
import { keptLink } from "../session/keptLink";
import { KVLoginUtil } from "./KVLoginUtil";
import styles from "./NewLoginWidget.module.css";

const loginPage = () => import("./signIn/KVLoginWidget");
const socialLogins = () => import("./SocialLogin");

/** The entry page for users who are not signed in: all ways to sign in or join. */
export const NewLoginWidget = observer(function NewLoginWidget() {
  const page = usePushedPage();
  // Preloaded, because most users go there next.
  useEffect(() => {
    loginPage().catch(() => {});
  }, []);
  return (
    <div className={styles.page}>
      <div className={styles.entry}>
        <button
          type="button"
          className={styles.language}
          onClick={() => KVChangeLanguageDialog.showChangeLanguageDialog()}
        >
          {SupportedLanguage.getLanguageName()}
          <Picture name="base/arrow_down" size={12} />
        </button>
        <h1 id={headingId(page)}>Kestova</h1>
        <div className={styles.ways}>
          <KVBackgroundButton
            width="100%"
            height={50}
            borderRadius={5}
            borderWidth={1.5}
            normalBorderColor="var(--maintButtonColor)"
            normalTitleColor="var(--maintButtonColor)"
            highlightBgColor="var(--mainBgLowColor)"
            onTap={quickJoin}
          >
            {getLocale("Sign_login_fast_join")}
          </KVBackgroundButton>
          <MainButton onTap={logIn}>{getLocale("Sign_login")}</MainButton>
        </div>
        {buildFacts.socialDev && <SocialButtons />}
      </div>
    </div>
  );
});

/** Joins as a guest: the meeting of the link that opened the app, or one whose number the user types. */
async function quickJoin(): Promise<void> {
  if (await KVLoginUtil.needPermission()) return;
  KVLogger.logInfo("did press KVAnonymousJoinWidget");
  KVLoginReport.reportNewFastLoginbuttonClick();
  const link = keptLink.meetingUrl;
  await (link ? openDoor("joinByLink", { link, isAnonymousJoin: true }) : openDoor("anonymousJoin", {}));
}

async function logIn(): Promise<void> {
  KVLoginReport.reportNewLoginbuttonClick(1);
  const page = await loadLate(loginPage);
  page?.openLoginPage();
}

const SocialButtons = observer(function SocialButtons() {
  const [hasWechat, setHasWechat] = useState(isAndroid());
  useEffect(() => {
    if (!isAndroid()) unawaited(KvLocalPlugin.isWeixinAvailable().then(setHasWechat), "TLogin");
  }, []);
  return (
    <div className={styles.social}>
      {hasWechat && <p>{getLocale("Sign_login_other")}</p>}
      {hasWechat && <KVStatusButton picture="login/login_wechat" imageSize={57} label="WeChat" onTap={byWechat} />}
      {isAboveIOS(13) && <KVStatusButton picture="login/login_apple" imageSize={57} label="Apple" onTap={byApple} />}
    </div>
  );
});

async function byWechat(): Promise<void> {
  if (await KVLoginUtil.needPermission()) return;
  KVLoginReport.reportNewLoginbuttonClick(2);
  KVAppsFlyerReporter.reportLoginClickT();
  KVLoginReport.reportLoginButtonClick("3", "1");
  if (await KvLocalPlugin.isWeixinAvailable()) await socialLogin("wechat");
  else KVToast.show(getLocale("Please_install_Weixin"));
}

async function byApple(): Promise<void> {
  KVAppsFlyerReporter.reportLoginClickT();
  KVLoginReport.reportNewLoginbuttonClick(3);
  KVLoginReport.reportLoginButtonClick("4", "1");
  await socialLogin("apple");
}

async function socialLogin(social: "wechat" | "apple"): Promise<void> {
  const login = await loadLate(socialLogins);
  await login?.socialLogin(social);
}
