import { makeAutoObservable, reaction } from "mobx";
import { TabBarManager } from "../core/navigation/TabBarManager";
import { signedIn } from "../core/signedIn";
import { getLocale } from "../core/texts/KVLocale";
import { KVMeetingPBModel } from "./KVMeetingPBModel";

/** The lists of the home tab: what comes next, and what repeats. */
export type MeetingSwitchType = "latest" | "weekend";

/** What all pages of the user's meetings have in common. */
class MeetingUtil {
  /** What the home tab shows. */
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

  /** Brings the tab up to date that is shown, if it lists meetings: for whoever has changed one. */
  async reqMeetingList(): Promise<void> {
    const { selectIndex } = TabBarManager;
    if (selectIndex === 0) await this.refreshMeeting();
    else if (selectIndex === 1) await this.refreshAgenda();
  }

  /** Asks anew for what the home tab shows. Answers whether all of it came. */
  async refreshMeeting(options?: { fromStart: boolean }): Promise<boolean> {
    const { listSCHMeeting, listCycleMeeting } = KVMeetingPBModel;
    // The recent ones also say whether there is anything to show.
    const lists = this.currentListType === "weekend" ? [listCycleMeeting, listSCHMeeting] : [listSCHMeeting];
    const went = await Promise.all(lists.map((list) => list.refresh(options)));
    return went.every(Boolean);
  }

  refreshAgenda(options?: { fromStart: boolean }): Promise<boolean> {
    return KVMeetingPBModel.allMeetings.refresh(options);
  }

  /** How many are invited. Only companies have an address book to invite from. */
  inviteMemberText(count = 0): string {
    return count < 1 || signedIn.companyId === "0" ? "" : getLocale("Address_Book_Invite_Member_Count", count);
  }

  /** What the phone says when the calendar is shut. */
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
