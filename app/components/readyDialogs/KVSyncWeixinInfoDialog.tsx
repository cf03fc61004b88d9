import { observer } from "mobx-react-lite";
import { useId, useState } from "react";
import { KVToast } from "../../core/KVToast";
import { KVLogger } from "../../core/log/KVLogger";
import { usePushedPage } from "../../core/navigation/PageStackView";
import { NetUtil } from "../../core/phone/NetUtil";
import { getLocale } from "../../core/texts/KVLocale";
import { RadiusGradientButton } from "../buttons/RadiusGradientButton";
import { BottomSheet, showBottomSheet } from "../dialogs/BottomSheet";
import { Avatar } from "../pictures/Avatar";
import { Picture } from "../pictures/Picture";
import styles from "./KVSyncWeixinInfoDialog.module.css";

interface Offer {
  headerUrl: string;
  nickName: string;
  /** Saves what the user has chosen to his profile, here and on the server. Answers whether the server took it. */
  save: (chosen: { headerUrl?: string; nickName?: string }) => Promise<boolean>;
}

/** Offers to copy the picture and name of the WeChat profile to the app's own profile. */
export const KVSyncWeixinInfoDialog = {
  showSyncWeixinInfoDialog(offer: Offer): void {
    showBottomSheet(() => <InfoWidget {...offer} />, { label: getLocale("Sync_header_to_wechat") });
  },
};

const InfoWidget = observer(function InfoWidget({ headerUrl, nickName, save }: Offer) {
  const page = usePushedPage();
  const [takesPicture, takePicture] = useState(true);
  const [takesName, takeName] = useState(true);

  const sync = async () => {
    if (!NetUtil.hasNetwork()) {
      KVToast.show(getLocale("Sign_bad_network"));
      return;
    }
    page.remove();
    if (!takesPicture && !takesName) {
      KVLogger.logInfo("没有同步至微信");
      return;
    }
    const isSaved = await save({ ...(takesPicture && { headerUrl }), ...(takesName && { nickName }) });
    const outcome = getLocale(isSaved ? "Login_sync_success" : "Login_sync_fail");
    KVToast.show(getLocale("Sync_header_to_wechat") + outcome);
    KVLogger.logInfo(getLocale("Sync_header_to_wechat") + outcome);
  };
  const syncButton = (
    <div className={styles.foot}>
      <RadiusGradientButton
        title={getLocale("Sync")}
        colorA="#448aff"
        colorB="#448aff"
        height={44}
        borderRadius={4}
        onTap={sync}
      />
    </div>
  );
  return (
    <BottomSheet title={getLocale("Sync_header_to_wechat")} hasCross foot={syncButton} className={styles.sheet}>
      <Choice label={getLocale("Header_Icon")} isChosen={takesPicture} onTap={() => takePicture(!takesPicture)}>
        <Avatar url={headerUrl} size={50} />
      </Choice>
      <Choice label={getLocale("Sign_login_nick")} isChosen={takesName} onTap={() => takeName(!takesName)}>
        <span className={styles.name}>{nickName}</span>
      </Choice>
    </BottomSheet>
  );
});

function Choice(props: { label: string; isChosen: boolean; onTap: () => void; children: React.ReactNode }) {
  const { label, isChosen, onTap, children } = props;
  const name = useId();
  return (
    <>
      <p id={name} className={styles.label}>
        {label}
      </p>
      <button
        id={`${name}choice`}
        type="button"
        aria-pressed={isChosen}
        aria-labelledby={`${name} ${name}choice`}
        className={styles.choice}
        onClick={onTap}
      >
        {children}
        {isChosen && <Picture name="base/icon_select" size={24} />}
      </button>
    </>
  );
}
