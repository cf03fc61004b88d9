import { makeObservable, observableRef, runInAction } from "mobx";
import type { ComponentType } from "react";
import { KVLogger } from "../../core/KVLogger";
import { KVToast } from "../../core/KVToast";
import { getLocale } from "../../core/texts/KVLocale";
import type { TextKey } from "../../core/texts/KVLocaleEn";

/** A tab of the home page. Its page is loaded with its feature when the tab is first opened, and then stays. */
export class HomeTab {
  Page: ComponentType | undefined;

  constructor(
    readonly label: TextKey,
    readonly picture: "meeting" | "schedule" | "contact" | "me",
    private readonly load: () => Promise<ComponentType>,
  ) {
    makeObservable(this, { Page: observableRef }, { name: "HomeTab" });
  }

  /** After a failure the next tap tries again. */
  async open(): Promise<void> {
    if (this.Page) return;
    try {
      const page = await KVToast.whileWaiting(this.load());
      runInAction(() => {
        this.Page = page;
      });
    } catch (error) {
      KVLogger.logError(`The tab "${this.label}" does not open: ${error}`, "KVTabBarWidget");
      KVToast.show(getLocale("Sign_bad_network"));
    }
  }
}
