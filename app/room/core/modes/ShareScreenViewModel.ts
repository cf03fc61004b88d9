import { makeAutoObservable } from "mobx";
import { KvLocalPlugin } from "../../../bridges/KvLocalPlugin";
import { KVConfig } from "../../../core/KVConfig";
import { KVLogger, unawaited } from "../../../core/log/KVLogger";

const tag = "ShareScreenViewModel";
const lookEvery = 2000;

/** Whether an iPhone's broadcast runs. The user starts that himself, and it tells nobody. */
export class ShareScreenViewModel {
  /** It runs, or the user wants to read no more of how to start it. */
  isScreenPushReady = false;
  /** The user may have to be shown how: the first look has found no broadcast. */
  hasLooked = false;
  private timer: ReturnType<typeof setInterval> | undefined;

  constructor() {
    makeAutoObservable(this, {}, { name: "_ShareScreenViewModelBase", deep: false });
  }

  get needsGuide(): boolean {
    return this.hasLooked && !this.isScreenPushReady;
  }

  change(facts: Partial<Pick<ShareScreenViewModel, "isScreenPushReady" | "hasLooked">>): void {
    Object.assign(this, facts);
  }

  /** Looks until it runs, or until `stopLooking`. */
  checkIsReady(): void {
    this.timer = setInterval(() => unawaited(this.look(), tag), lookEvery);
  }

  stopLooking(): void {
    clearInterval(this.timer);
  }

  private async look(): Promise<void> {
    const appGroup = KVConfig.getIOSAppGroup();
    const value = await KvLocalPlugin.getLocalValue({ key: "isScreenPushReady", appGroup });
    KVLogger.logInfo(`checkIsReady readyValue =  ${value}`, tag);
    const isReady = value === "1";
    this.change({ hasLooked: true, ...(isReady && { isScreenPushReady: true }) });
    if (isReady) this.stopLooking();
  }
}
