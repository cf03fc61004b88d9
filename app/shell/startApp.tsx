import { SentryPlugin } from "../bridges/crash/SentryPlugin";
import { drawPages } from "../components/look/drawPages";
import { KVConfig } from "../core/KVConfig";
import { fetchAhead } from "../core/navigation/fetchAhead";
import { GlobalStatic } from "../core/navigation/GlobalStatic";
import { LocalDataManager } from "../core/preferences/LocalDataManager";
import { SupportedLanguage } from "../core/texts/SupportedLanguage";
import { PrivacyAlertWidget } from "../login/PrivacyAlertWidget";
import { onBackKey } from "../platform/backKey";
import { hangDoors } from "./doors";
import { KVAppState } from "./KVAppState";
import { KVAppWidget } from "./KVAppWidget";
import { offerUpdates } from "./UpgradeDialog";
import { hearUncaughtErrors } from "./uncaughtErrors";

/** Starts the app. Draws the first page as soon as the language and the last user are known. */
export async function startApp(root: HTMLElement): Promise<void> {
  hearUncaughtErrors();
  hangDoors();
  const state = new KVAppState();
  await Promise.all([KVConfig.initConfig(), SupportedLanguage.load(), state.chooseScreen()]);
  SentryPlugin.init({
    dsn: KVConfig.getSentryDSN(),
    release: KVConfig.getVersion(),
    platform: KVConfig.platform(),
  });
  GlobalStatic.context.push({ draw: () => <KVAppWidget state={state} />, mayPop: () => state.mayLeave() });
  if (await LocalDataManager.localDataManager.shouldShowPrivacyAlert()) PrivacyAlertWidget.showPrivacyAlert();
  onBackKey(() => GlobalStatic.context.back());
  offerUpdates();
  drawPages(root);
  await state.start();
  await fetchAhead();
}
