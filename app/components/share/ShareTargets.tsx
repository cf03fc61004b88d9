import { type ReactNode, useEffect, useState } from "react";
import { KvLocalPlugin } from "../../bridges/KvLocalPlugin";
import { unawaited } from "../../core/log/KVLogger";
import { getLocale } from "../../core/texts/KVLocale";
import { isIOS } from "../../platform/device/platformKind";
import { named } from "../buttons/named";
import { Picture } from "../pictures/Picture";
import type { PictureName } from "../pictures/pictures";
import type { ShareApp } from "./ShareApp";
import styles from "./ShareTargets.module.css";

interface ShareTargetsProps<Target extends ShareApp | "copy"> {
  /** One for each app, and one for "copy" where that is wanted. */
  pictures: Readonly<Record<ShareApp | Target, PictureName>>;
  /** Runs within the tap: browsers share and copy only then. */
  onTap: (target: Target) => void;
  /** A button of the caller's own, after the others. */
  children?: ReactNode;
  /** Styles may set `--size` of the buttons, and the gap between them. */
  className?: string | undefined;
}

const apps = ["wechat", "qq", "dingtalk"] as const;
const names = { wechat: "WeChat", qq: "QQ", dingtalk: "DingTalk" };

/** A row of buttons for the apps to which an invitation can go, and for the clipboard. */
export function ShareTargets<Target extends ShareApp | "copy" = ShareApp>(props: ShareTargetsProps<Target>) {
  const { pictures, onTap, children, className = "" } = props;
  const offered = [...useOfferedApps(), "copy"].filter((target): target is Target => target in pictures);
  return (
    <div className={`${styles.targets} ${className}`}>
      {offered.map((target) => (
        <button
          key={target}
          type="button"
          {...named(target === "copy" ? getLocale("Normal_copy") : names[target as ShareApp])}
          onClick={() => onTap(target)}
        >
          <Picture name={pictures[target]} />
        </button>
      ))}
      {children}
    </div>
  );
}

/** On iOS, only installed apps are offered, and never DingTalk. This is known only after the first render. */
function useOfferedApps(): readonly ShareApp[] {
  const [offered, setOffered] = useState<readonly ShareApp[]>(apps);
  useEffect(() => {
    if (!isIOS()) return;
    const installed = Promise.all([KvLocalPlugin.isWeixinAvailable(), KvLocalPlugin.isQQAvailable()]);
    const offer = installed.then(([hasWeixin, hasQQ]) =>
      setOffered(apps.filter((app) => (app === "wechat" && hasWeixin) || (app === "qq" && hasQQ))),
    );
    unawaited(offer, "TShare");
  }, []);
  return offered;
}
