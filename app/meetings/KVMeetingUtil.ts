import { signedIn } from "../core/signedIn";
import { getLocale } from "../core/texts/KVLocale";

export const KVMeetingUtil = {
  /** How many are invited. Only companies have an address book to invite from. */
  inviteMemberText(count = 0): string {
    return count < 1 || signedIn.companyId === "0" ? "" : getLocale("Address_Book_Invite_Member_Count", count);
  },

  /** What the phone says when the calendar is shut. */
  langinfos: () => ({
    Calander_unvailable: getLocale("Calander_unvailable"),
    Calander_authority: getLocale("Calander_authority"),
    Calander_go_setting: getLocale("Calander_go_setting"),
    Cancel: getLocale("Cancel"),
  }),
};
