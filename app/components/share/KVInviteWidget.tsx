import { observer } from "mobx-react-lite";
import { KVAppsFlyerReporter } from "../../core/reports/KVAppsFlyerReporter";
import { KVShareReport } from "../../core/reports/KVShareReport";
import { shareOnlyId } from "../../core/shareOnlyId";
import { signedIn } from "../../core/signedIn";
import { getLocale, KVLocale } from "../../core/texts/KVLocale";
import { UConfigModel } from "../../session/remoteConfig/UConfigModel";
import { KVPage } from "../pages/KVPage";
import { Picture } from "../pictures/Picture";
import styles from "./KVInviteWidget.module.css";
import type { ShareApp } from "./ShareApp";
import { ShareTargets } from "./ShareTargets";

interface KVInviteWidgetProps {
  /** From where the page was opened. */
  shareSource: number;
  /** Sends the invitation with the user's personal link to the chosen app. */
  onShare: (app: ShareApp, text: string, link: string) => void;
}

/** Links and reports number the apps differently. */
const apps = {
  wechat: { reportClick: KVAppsFlyerReporter.reportDownloadShareWechatClick, linkChannel: 1, reportChannel: 3 },
  qq: { reportClick: KVAppsFlyerReporter.reportDownloadShareQqClick, linkChannel: 4, reportChannel: 2 },
  dingtalk: { reportClick: KVAppsFlyerReporter.reportDownloadShareDingtalkClick, linkChannel: 2, reportChannel: 4 },
} as const;

const pictures = {
  wechat: "meetting/kv_share_wechat",
  qq: "meetting/kv_share_QQ",
  dingtalk: "meetting/kv_share_dingding",
} as const;

/** The poster with which a user invites his friends to the app. */
export const KVInviteWidget = observer(function KVInviteWidget({ shareSource, onShare }: KVInviteWidgetProps) {
  const share = (app: ShareApp) => {
    const { reportClick, linkChannel, reportChannel } = apps[app];
    reportClick();
    const link = shareOnlyId(signedIn.uid, linkChannel, shareSource);
    KVShareReport.reportShareCallback(reportChannel, shareSource, "0", link);
    const { inviteDownload } = UConfigModel.uConfigStore.uConfig;
    onShare(app, inviteDownload?.actionAlert || getLocale("Kestova_invite_desciption"), link);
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
