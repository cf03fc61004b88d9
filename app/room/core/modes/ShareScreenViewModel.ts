import { makeAutoObservable } from "mobx";
import { KvLocalPlugin } from "../../../bridges/KvLocalPlugin";
import { KVConfig } from "../../../core/KVConfig";
import { KVLogger, unawaited } from "../../../core/log/KVLogger";

const tag = "ShareScreenViewModel";
const lookEvery = 2000;

/** Checks whether an iPhone's broadcast is running. The user starts it himself, and there is no event for it. */
export class ShareScreenViewModel {
  /** The broadcast is running, or the user has closed the guide. */
  isScreenPushReady = false;
  /** The first check is done. If it found no broadcast, the user needs the guide. */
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

  /** Checks regularly until the broadcast runs, or until `stopLooking`. */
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
