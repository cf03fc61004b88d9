import { observer } from "mobx-react-lite";
import { useEffect, useState } from "react";
import { KvLocalPlugin } from "../../bridges/KvLocalPlugin";
import { KVAppsFlyerReporter } from "../../core/reports/KVAppsFlyerReporter";
import { KVShareReport } from "../../core/reports/KVShareReport";
import { shareOnlyId } from "../../core/shareOnlyId";
import { signedIn } from "../../core/signedIn";
import { getLocale, KVLocale } from "../../core/texts/KVLocale";
import { isIOS } from "../../platform/platformKind";
import { UConfigModel } from "../../session/remoteConfig/UConfigModel";
import { KVPage } from "../pages/KVPage";
import { Picture } from "../pictures/Picture";
import styles from "./KVInviteWidget.module.css";

interface KVInviteWidgetProps {
  /** From where the page was opened. */
  shareSource: number;
  /** Sends the invitation with the user's personal link to the chosen app. */
  onShare: (target: ShareTarget, text: string, link: string) => void;
}

/** Links and reports number the apps differently. */
const targets = [
  {
    target: "wechat",
    name: "WeChat",
    picture: "meetting/kv_share_wechat",
    reportClick: KVAppsFlyerReporter.reportDownloadShareWechatClick,
    linkChannel: 1,
    reportChannel: 3,
  },
  {
    target: "qq",
    name: "QQ",
    picture: "meetting/kv_share_QQ",
    reportClick: KVAppsFlyerReporter.reportDownloadShareQqClick,
    linkChannel: 4,
    reportChannel: 2,
  },
  {
    target: "dingtalk",
    name: "DingTalk",
    picture: "meetting/kv_share_dingding",
    reportClick: KVAppsFlyerReporter.reportDownloadShareDingtalkClick,
    linkChannel: 2,
    reportChannel: 4,
  },
] as const;

type ShareTarget = (typeof targets)[number]["target"];

/** The poster with which a user invites his friends to the app. */
export const KVInviteWidget = observer(function KVInviteWidget({ shareSource, onShare }: KVInviteWidgetProps) {
  const offered = useOfferedTargets();
  const share = ({ target, reportClick, linkChannel, reportChannel }: (typeof targets)[number]) => {
    reportClick();
    const link = shareOnlyId(signedIn.uid, linkChannel, shareSource);
    KVShareReport.reportShareCallback(reportChannel, shareSource, "0", link);
    const { inviteDownload } = UConfigModel.uConfigStore.uConfig;
    onShare(target, inviteDownload?.actionAlert || getLocale("Kestova_invite_desciption"), link);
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
          {targets
            .filter(({ target }) => offered.includes(target))
            .map((target) => (
              <button key={target.name} type="button" aria-label={target.name} onClick={() => share(target)}>
                <Picture name={target.picture} />
              </button>
            ))}
        </div>
      </div>
    </KVPage>
  );
});

/** On iOS only what is installed is offered, and DingTalk never. */
function useOfferedTargets(): readonly ShareTarget[] {
  const [offered, setOffered] = useState<readonly ShareTarget[]>(["wechat", "qq", "dingtalk"]);
  useEffect(() => {
    if (!isIOS()) return;
    Promise.all([KvLocalPlugin.isWeixinAvailable(), KvLocalPlugin.isQQAvailable()]).then(([hasWeixin, hasQQ]) =>
      setOffered([...(hasWeixin ? ["wechat" as const] : []), ...(hasQQ ? ["qq" as const] : [])]),
    );
  }, []);
  return offered;
}
