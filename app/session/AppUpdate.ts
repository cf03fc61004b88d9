import { makeAutoObservable } from "mobx";
import { KvLocalPlugin, type UpdateResp } from "../bridges/KvLocalPlugin";
import { KVConfig } from "../core/KVConfig";
import { KVToast } from "../core/KVToast";
import { KVLogger } from "../core/log/KVLogger";
import { TallyoInit } from "../core/reports/TallyoInit";
import { signedIn } from "../core/signedIn";
import { getLocale, KVLocale } from "../core/texts/KVLocale";
import type { TextKey } from "../core/texts/KVLocaleEn";
import { isAndroid } from "../platform/device/platformKind";

/** Result codes of a check. */
const newerVersion = 0;
const downloading = -2;

const tag = "AppUpdate";

/** Checks for newer versions of the app. Only needed on Android: iOS updates apps itself. */
class Updates {
  /** A newer version that the user has not decided on yet. */
  offered: UpdateResp | undefined;
  private hasChecked = false;

  constructor() {
    makeAutoObservable(this, {}, { name: "AppUpdate", deep: false });
  }

  async init(): Promise<void> {
    if (!isAndroid()) return;
    await KvLocalPlugin.init({
      appId: "kestova-android",
      uid: signedIn.uid,
      version: KVConfig.getVersion(),
      tdid: await TallyoInit.deviceID(),
      useContinueDownload: true,
      apkCacheDir: "kestova_update",
      isDebug: KVConfig.isTest(),
      slientDownloadWifiOnly: true,
    });
  }

  /** Type 1: the user asked for the check and sees any result. Type 0: the automatic check, once for each user. */
  async checkUpdate(type: 0 | 1): Promise<void> {
    if (!isAndroid() || (type === 0 && this.hasChecked)) return;
    this.hasChecked = true;
    let outcome: TextKey = "No_update";
    try {
      const found = await KvLocalPlugin.checkUpdate({ type });
      KVLogger.logInfo(`updateDesc : ${JSON.stringify(found)}`, tag);
      if (found.code === newerVersion && found.desc) {
        this.offer(this.offered ?? found);
        return;
      }
      if (found.code === downloading) outcome = "Downloading_apk";
    } catch (error) {
      KVLogger.logError(String(error), tag);
      outcome = "Sign_bad_network";
    }
    if (type === 1) KVToast.show(getLocale(outcome));
  }

  /** Allows another automatic check, for the next user. */
  forgetCheck(): void {
    this.hasChecked = false;
  }

  offer(found: UpdateResp | undefined): void {
    this.offered = found;
  }

  async downLoadAndInstall(): Promise<void> {
    await KvLocalPlugin.downLoadAndInstall();
  }
}

export const AppUpdate = new Updates();

/** The part of a description below the header of the current language, such as "lang[en]". */
export function chooseLanguage(desc: string): string {
  const { languageCode } = KVLocale.of();
  const parts = desc.split(/^(.*lang\[.*)$/im);
  const header = parts.findIndex((part, index) => index % 2 === 1 && part.toLowerCase().includes(languageCode));
  return (header > 0 && parts[header + 1]?.trim()) || "";
}
