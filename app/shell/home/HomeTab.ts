import { makeObservable, observableRef, runInAction } from "mobx";
import type { ComponentType } from "react";
import { loadLate } from "../../core/navigation/loadLate";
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
    const page = await loadLate(this.load);
    runInAction(() => {
      this.Page = page;
    });
  }
}
