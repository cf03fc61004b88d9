import { makeAutoObservable } from "mobx";

/** The home tabs: 0 meetings, 1 agenda, 2 contacts, 3 me. The selected one outlives the tab bar. */
class HomeTabs {
  selectIndex = 0;

  constructor() {
    makeAutoObservable(this, {}, { name: "TabBarManager", deep: false });
  }

  select(index: number): void {
    this.selectIndex = index;
  }
}

export const TabBarManager = new HomeTabs();
