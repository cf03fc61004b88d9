/*
 * Shows the general settings: language, app information, updates on Android and the size of the
 * temporary files. That size lives in an object made when the page is opened, which measures at
 * once and again after each clearing. The other rows hand over to dialogs, pages or the update
 * check.
 */
import { observable, runInAction } from "mobx";
import { observer } from "mobx-react-lite";
import { KVPage } from "../../components/pages/KVPage";
import { KVChangeLanguageDialog } from "../../components/readyDialogs/KVChangeLanguageDialog";
import { ItemDetail } from "../../components/rows/ItemDetail";
import { RowGroup } from "../../components/rows/RowGroup";
import { mayAct } from "../../core/ClickUtil";
import { KVConfig } from "../../core/KVConfig";
import { KVToast } from "../../core/KVToast";
import { KVLogger, unawaited } from "../../core/log/KVLogger";
import { KVRouter } from "../../core/navigation/KVRouter";
import type { Page } from "../../core/navigation/PageStack";
import { usePushedPage } from "../../core/navigation/PageStackView";
import { FileUtil } from "../../core/phone/FileUtil";
import { getLocale } from "../../core/texts/KVLocale";
import { SupportedLanguage } from "../../core/texts/SupportedLanguage";
import { isAndroid } from "../../platform/device/platformKind";
import { AppUpdate } from "../../session/AppUpdate";
import { KVAboutWidget } from "./KVAboutWidget";

const tag = "KVSystemSettingPage";
/**
 * What the measurement gives when no files are left. It is compared as text, so it must match the
 * format of FileUtil.loadCache exactly.
 */
const nothing = "0.00B";

/** The size of the app's temporary files, measured when the page opens. */
class Cache {
  /**
   * Empty until the first measurement ends.
   */
  readonly size = observable.box("");
  private measurements = 0;

  constructor() {
    unawaited(this.measure(), tag);
  }

  /** Shows a success only if no files are left. */
  async clear(): Promise<void> {
    // An error is logged and not passed on, so the size is measured again and the row shows what
    // is really left.
    await FileUtil.clearCache().catch((error) => KVLogger.logError(`The cache is not cleared: ${error}`, tag));
    await this.measure();
    if (this.size.get() === nothing) KVToast.show(getLocale("User_clear_cache_finish"));
  }

  /** The result is ignored if a newer measurement has started. */
  private async measure(): Promise<void> {
    this.measurements += 1;
    // If the user clears while the first measurement runs, that one holds 1 and the counter is at
    // 2. Its late result, taken before the clearing, is then dropped.
    const measurement = this.measurements;
    const size = await FileUtil.loadCache();
    // After an await the code is outside any MobX action, so the change needs one of its own.
    if (measurement === this.measurements) runInAction(() => this.size.set(size));
  }
}

/**
 * The cache object is made outside draw; otherwise each drawing would start a new measurement.
 */
export function openSystemSettings(): Page {
  const cache = new Cache();
  return { draw: () => <KVSystemSettingPage cache={cache} /> };
}

const KVSystemSettingPage = observer(function KVSystemSettingPage({ cache }: { cache: Cache }) {
  const page = usePushedPage();
  // Close the sheet first, then this page, so that the tab appears in the new language.
  const leave = () => setTimeout(() => page.remove(), 100);
  // The update check starts only if mayAct allows it. Both the check and the clearing show the
  // waiting sign until they end.
  return (
    <KVPage title={getLocale("Sign_my_system_setting")} leadingPress={KVRouter.popToRoot}>
      <RowGroup>
        <ItemDetail
          title={getLocale("System_change_language")}
          value={SupportedLanguage.getLanguageName()}
          onTap={() => KVChangeLanguageDialog.showChangeLanguageDialog(leave)}
        />
        <ItemDetail
          title={getLocale("Meeting_about_us")}
          onTap={() => KVRouter.push({ draw: () => <KVAboutWidget /> })}
        />
        {isAndroid() && (
          <ItemDetail
            title={getLocale("Meeting_check_update")}
            value={KVConfig.getVersion()}
            onTap={() => mayAct({ offline: "Sign_bad_network" }) && void KVToast.whileWaiting(AppUpdate.checkUpdate(1))}
          />
        )}
        <ItemDetail
          title={getLocale("User_clear_cache")}
          value={cache.size.get()}
          showArrow={false}
          onTap={() => unawaited(KVToast.whileWaiting(cache.clear()), tag)}
        />
      </RowGroup>
    </KVPage>
  );
});
