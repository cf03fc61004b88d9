import { makeAutoObservable, runInAction } from "mobx";
import type { ComponentType } from "react";
import { loadLate } from "../../core/navigation/loadLate";
import type { HomeTabName } from "../../core/navigation/TabBarManager";
import type { TextKey } from "../../core/texts/KVLocaleEn";

export interface HomeTabFacts {
  label: TextKey;
  load: () => Promise<ComponentType>;
  /** Gets the page's data. Called each time the tab opens and whenever the data may be out of date. */
  refresh?: () => Promise<unknown>;
  reportShown?: () => unknown;
}

/** A tab of the home page. The code of its page is loaded when the tab first opens. */
export class HomeTab {
  Page: ComponentType | undefined;
  private loading: Promise<void> | undefined;

  constructor(
    readonly name: HomeTabName,
    readonly facts: HomeTabFacts,
  ) {
    makeAutoObservable(this, {}, { name: "HomeTab", deep: false });
  }

  /** After a failure, the next tap tries again. */
  async load(): Promise<void> {
    if (this.Page) return;
    this.loading ??= this.loadPage().finally(() => {
      this.loading = undefined;
    });
    await this.loading;
  }

  async bringUpToDate(): Promise<void> {
    await this.load();
    if (this.Page) await this.facts.refresh?.();
  }

  private async loadPage(): Promise<void> {
    const page = await loadLate(this.facts.load);
    runInAction(() => {
      this.Page = page;
    });
  }
}
