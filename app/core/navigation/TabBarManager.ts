import { action, makeObservable, observable } from "mobx";
import { KVEventBusUtils } from "../events/KVEventBusUtils";

/**
 * A home tab comes up: somebody tapped it, perhaps the one that was open, or a user has signed in, or the network is back.
 * What it shows is to be asked for anew.
 */
export class HomeTabEvent {
  constructor(readonly index: number) {}
}

/** The home tabs: 0 meetings, 1 agenda, 2 contacts, 3 me. The selected one outlives the tab bar. */
class HomeTabs {
  selectIndex = 0;

  constructor() {
    makeObservable(this, { selectIndex: observable, select: action }, { name: "TabBarManager" });
  }

  select(index: number): void {
    this.selectIndex = index;
    KVEventBusUtils.fire(new HomeTabEvent(index));
  }
}

export const TabBarManager = new HomeTabs();
