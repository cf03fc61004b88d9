import { makeAutoObservable } from "mobx";

/** The home tabs, from left to right. */
export const homeTabNames = ["meeting", "schedule", "contact", "me"] as const;
export type HomeTabName = (typeof homeTabNames)[number];

/** The selected home tab. It outlives the tab bar. */
class HomeTabs {
  selectIndex = 0;

  constructor() {
    makeAutoObservable(this, {}, { name: "TabBarManager", deep: false });
  }

  get selected(): HomeTabName | undefined {
    return homeTabNames[this.selectIndex];
  }

  select(index: number): void {
    this.selectIndex = index;
  }
}

export const TabBarManager = new HomeTabs();
