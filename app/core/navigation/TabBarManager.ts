import { action, makeObservable, observable } from "mobx";

/** The home tabs: 0 meetings, 1 agenda, 2 contacts, 3 me. The selected one outlives the tab bar. */
class HomeTabs {
  selectIndex = 0;

  constructor() {
    makeObservable(this, { selectIndex: observable, select: action }, { name: "TabBarManager" });
  }

  select(index: number): void {
    this.selectIndex = index;
  }
}

export const TabBarManager = new HomeTabs();
