import { observer } from "mobx-react-lite";
import { KVAppsFlyerReporter } from "../../core/reports/KVAppsFlyerReporter";
import { getLocale, KVLocale } from "../../core/texts/KVLocale";
import { KVPage } from "../pages/KVPage";
import { Picture } from "../pictures/Picture";
import styles from "./KVInviteWidget.module.css";
import type { ShareApp } from "./ShareApp";
import { ShareTargets } from "./ShareTargets";
import { ShareUtil } from "./ShareUtil";

const reportTap = {
  wechat: KVAppsFlyerReporter.reportDownloadShareWechatClick,
  qq: KVAppsFlyerReporter.reportDownloadShareQqClick,
  dingtalk: KVAppsFlyerReporter.reportDownloadShareDingtalkClick,
};

const pictures = {
  wechat: "meetting/kv_share_wechat",
  qq: "meetting/kv_share_QQ",
  dingtalk: "meetting/kv_share_dingding",
} as const;

/** The poster with which a user invites his friends to the app. `shareSource` tells from where it was opened. */
export const KVInviteWidget = observer(function KVInviteWidget({ shareSource }: { shareSource: number }) {
  const share = (app: ShareApp) => {
    reportTap[app]();
    ShareUtil.shareDownloadTo(app, shareSource);
  };
  return (
    <KVPage title={getLocale("Sign_my_invite")} className={styles.page}>
      <div className={styles.poster}>
        <Picture name="meetting/kv_share_bg_top" className={styles.sky} />
        <Picture name="meetting/kv_share_logo" size={[106, 82]} />
        <p className={styles.claim}>{getLocale("Meeting_no_money")}</p>
        <Picture
          name={KVLocale.of().isEn ? "meetting/kv_share_bg_bottom_en" : "meetting/kv_share_bg_bottom_cn"}
          className={styles.picture}
        />
        <Picture name="meetting/kv_share_bg_blur" className={styles.fade} />
        <div className={styles.invite}>
          <p>{getLocale("Meeting_invite_friend_use")}</p>
          <ShareTargets pictures={pictures} onTap={share} />
        </div>
      </div>
    </KVPage>
  );
});
