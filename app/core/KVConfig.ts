import { buildFacts } from "../../protocol/build";
import { siteOrigin } from "../platform/address";
import { packageFacts } from "../platform/device/packageFacts";
import { isIOS } from "../platform/device/platformKind";
import { LocalStorage } from "./preferences/LocalStorage";
import { KVLocale } from "./texts/KVLocale";

/** What differs between the two environments. The ids and types are those of the providers' SDKs. */
const environments = {
  production: {
    appName: "Kestova",
    bucket: "kestova",
    sonariSceneId: 1052,
    sonariShareScreenSceneId: 1051,
    broadcastType: "2147483717",
    versionSuffix: "",
    crashSuffix: "",
  },
  test: {
    appName: "Kestova_Test",
    bucket: "kestovatest",
    sonariSceneId: 1054,
    sonariShareScreenSceneId: 1053,
    broadcastType: "2147483718",
    versionSuffix: "-dev",
    crashSuffix: "-snapshot",
  },
};

const environment = () => environments[KVConfig.isTest() ? "test" : "production"];
const language = () => (KVLocale.of().isZh ? "zh_CN" : "en_US");
const sitePage = (path: string) => `${siteOrigin()}${path}${KVConfig.languageParam()}&time=${Date.now()}`;

/** Facts about this installation. Never secrets: they stay in the service. */
export const KVConfig = {
  /** Whether this build may use the test environment at all, and whether it shows the developers' page. */
  isTestEnvi: buildFacts.isTestEnvi === true,
  isLabOpen: buildFacts.isLabOpen === true,
  /** This device's own switch. A change takes effect at the next start. */
  isLocalTest: true,
  feedbackAppid: "kestova-portix",

  /** Must run before anything reads the environment. */
  async initConfig(): Promise<void> {
    KVConfig.isLocalTest = await LocalStorage.getBool("Kestova.Test.Envi", true);
  },

  isTest: () => KVConfig.isTestEnvi && KVConfig.isLocalTest,

  getAppID: () => buildFacts.appId,
  getAppName: () => environment().appName,
  getKestova: () => environment().bucket,
  getSonariSceneId: () => environment().sonariSceneId,
  getSonariShareScreenSceneId: () => environment().sonariShareScreenSceneId,
  getBroadcastType: () => environment().broadcastType,
  /** Empty if this installation sends no error reports. */
  getSentryDSN: () => buildFacts.sentryDSN ?? "",
  getVersion: () => packageFacts.version + environment().versionSuffix,
  crashAppID: () => `kestova${isIOS() ? "-ios" : "-android"}${environment().crashSuffix}`,

  platform: () => (isIOS() ? "iOS" : "Android"),
  getAppType: () => (isIOS() ? 3 : 2),
  getiOSBroadcastBundleId: () => `${packageFacts.packageName}.broadcast`,
  getIOSAppGroup: () => `group.${packageFacts.packageName}`,

  serviceLanguage: language,
  /** The language as a parameter of a web address. */
  languageParam: (format = "?") => `${format}lang=${language()}`,
  getKestovaRegisterUrl: () => sitePage("/user-licence"),
  getKestovaLicenceUrl: () => sitePage("/licence"),
  getReportMeetingCoreUrl: () => `${siteOrigin()}/feedback`,
};
