import { makeAutoObservable, runInAction, when } from "mobx";
import { buildFacts } from "../../protocol/build";
import { PortixCrash } from "../bridges/crash/PortixCrash";
import { DeepLinkBloc } from "../bridges/DeepLinkBloc";
import { PortixAcctra, PortixThirdPartyPlatform } from "../bridges/PortixAcctra";
import { PortixService } from "../bridges/PortixService";
import { PortixShare } from "../bridges/PortixShare";
import { PortixSonari } from "../bridges/sonari/PortixSonari";
import { KVConfig } from "../core/KVConfig";
import { getLogPath, KVLogger } from "../core/log/KVLogger";
import { KVDeviceInfo } from "../core/phone/KVDeviceInfo";
import { KVPermissionUtil } from "../core/phone/KVPermissionUtil";
import { TallyoInit } from "../core/reports/TallyoInit";
import { signedIn } from "../core/signedIn";
import { isAndroid } from "../platform/device/platformKind";
import { AppUpdate } from "./AppUpdate";
import { KVConfaConfigModel } from "./remoteConfig/KVConfaConfigModel";
import { UserModel } from "./UserModel";

const tag = "SDKInitialize";
const { wechat = "", qq = "", dingtalk = "" } = buildFacts.socialAppIds ?? {};

/** The store or site that the app was installed from. */
let channel = "";

interface Step {
  name: string;
  run(): Promise<unknown>;
  /** The app also works if this step fails. */
  optional?: true;
}

/** They run one after the other. */
const steps: readonly Step[] = [
  { name: "share", run: initShare, optional: true },
  { name: "service", run: initService },
  { name: "account", run: initAcctra },
  { name: "crash reporter", run: initCrash, optional: true },
  { name: "device facts", run: KVDeviceInfo.init, optional: true },
  { name: "session", run: () => UserModel.userModelStore.internalInit() },
  { name: "media engine", run: initSonari },
  // Runs in the background.
  { name: "remote configuration", run: async () => void KVConfaConfigModel.confaConfigModel.queryConfig() },
];

/** In milliseconds: how long a tap waits while the app is still starting. */
const patience = 10_000;

/** Starts the phone's SDKs: some at once, the rest after the user's consent. */
class BringUp {
  /** All required steps have succeeded. */
  didInit = false;
  private left = steps;
  private running = false;

  constructor() {
    makeAutoObservable(this, {}, { name: "SDKInitialize", deep: false });
  }

  async initBeforeCheckPermission(): Promise<void> {
    if (isAndroid()) {
      await AppUpdate.init();
      channel = (await DeepLinkBloc.getChannel()) || "official";
    }
    await TallyoInit.initTallyo(channel);
  }

  /**
   * Starts the steps in the background. Returns whether the app may use the phone's storage, as nothing starts without
   * it. The next call retries required steps that failed.
   */
  async initLaunch(): Promise<boolean> {
    const isGranted = await KVPermissionUtil.checkFilePermission();
    if (isGranted && !this.didInit && !this.running) void this.takeSteps();
    return isGranted;
  }

  /** Lets early taps wait until the app has started. Never rejects: after the timeout, the action itself may fail. */
  async settled(): Promise<void> {
    await when(() => this.didInit, { timeout: patience }).catch(() => {});
  }

  private async takeSteps(): Promise<void> {
    this.running = true;
    const failed: Step[] = [];
    for (const step of this.left) {
      try {
        await step.run();
      } catch (error) {
        KVLogger.logError(`Unable to init ${step.name}: ${error}`, tag);
        if (!step.optional) failed.push(step);
      }
    }
    this.left = failed;
    this.running = false;
    runInAction(() => {
      this.didInit = failed.length === 0;
    });
  }
}

export const SDKInitialize = new BringUp();

async function initShare(): Promise<void> {
  if (isAndroid()) await PortixShare.init({ wxAppId: wechat, qqAppId: qq, dingdingAppId: dingtalk });
}

async function initService(): Promise<void> {
  const isUp = await PortixService.initService({
    appId: Number(KVConfig.getAppID()),
    compAppid: KVConfig.getAppName(),
    version: KVConfig.getVersion(),
  });
  if (!isUp) throw new Error("it refuses");
}

async function initAcctra(): Promise<void> {
  const { success } = await PortixAcctra.initAcctra({
    appId: KVConfig.getAppID(),
    platforms: [
      { platform: PortixThirdPartyPlatform.qq, platformInfo: { IOS_QQ_APPID: qq } },
      { platform: PortixThirdPartyPlatform.wechat, platformInfo: { IOS_WECHAT_APPID: wechat } },
      { platform: PortixThirdPartyPlatform.apple, platformInfo: {} },
    ],
  });
  if (!success) throw new Error("it refuses");
}

async function initCrash(): Promise<void> {
  await PortixCrash.initCrash({
    appId: KVConfig.crashAppID(),
    tdid: await TallyoInit.deviceID(),
    isDebug: KVConfig.isTest(),
    uid: signedIn.uid,
    logPath: await getLogPath(),
    version: KVConfig.getVersion(),
    market: channel,
  });
}

async function initSonari(): Promise<void> {
  await PortixSonari.createEngine({ appId: KVConfig.getAppID(), area: KVConfig.getSonariSceneId() });
  await PortixSonari.setLogFilePath({ path: await getLogPath() });
}
