import { makeAutoObservable, reaction } from "mobx";
import { TabBarManager } from "../core/navigation/TabBarManager";
import { signedIn } from "../core/signedIn";
import { getLocale } from "../core/texts/KVLocale";
import { KVMeetingPBModel } from "./KVMeetingPBModel";

/** The lists of the home tab: upcoming and repeating meetings. */
export type MeetingSwitchType = "latest" | "weekend";

/** Shared by all pages that show the user's meetings. */
class MeetingUtil {
  /** The list that the home tab shows. */
  currentListType: MeetingSwitchType = "latest";

  constructor() {
    makeAutoObservable(this, {}, { name: "KVMeetingUtil", deep: false });
    reaction(
      () => signedIn.uid,
      () => this.showList("latest"),
    );
  }

  showList(type: MeetingSwitchType): void {
    this.currentListType = type;
  }

  /** Refreshes the open tab if it lists meetings. Called after a meeting has changed. */
  async reqMeetingList(): Promise<void> {
    const { selected } = TabBarManager;
    if (selected === "meeting") await this.refreshMeeting();
    else if (selected === "schedule") await this.refreshAgenda();
  }

  /** Refreshes what the home tab shows. Returns whether all of it loaded. */
  async refreshMeeting(options?: { fromStart: boolean }): Promise<boolean> {
    const { listSCHMeeting, listCycleMeeting } = KVMeetingPBModel;
    // The upcoming meetings also decide whether the tab counts as empty.
    const lists = this.currentListType === "weekend" ? [listCycleMeeting, listSCHMeeting] : [listSCHMeeting];
    const went = await Promise.all(lists.map((list) => list.refresh(options)));
    return went.every(Boolean);
  }

  refreshAgenda(options?: { fromStart: boolean }): Promise<boolean> {
    return KVMeetingPBModel.allMeetings.refresh(options);
  }

  /** How many members are invited. Empty for users without a company, since they have no address book. */
  inviteMemberText(count = 0): string {
    return count < 1 || signedIn.companyId === "0" ? "" : getLocale("Address_Book_Invite_Member_Count", count);
  }

  /** The texts that the phone shows when the app has no access to the calendar. */
  langinfos() {
    return {
      Calander_unvailable: getLocale("Calander_unvailable"),
      Calander_authority: getLocale("Calander_authority"),
      Calander_go_setting: getLocale("Calander_go_setting"),
      Cancel: getLocale("Cancel"),
    };
  }
}

export const KVMeetingUtil = new MeetingUtil();
