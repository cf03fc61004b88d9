import { unawaited } from "../../core/log/KVLogger";
import { TabBarManager } from "../../core/navigation/TabBarManager";
import { KVMeetingReport } from "../../core/reports/KVMeetingReport";
import { HomeTab } from "./HomeTab";

/** Loads the address book. Users without a company load nothing more than this. */
export const loadAddressBook = async () =>
  (await import("../../addressbook/book/KVAddressBook")).KVAddressBook.loadAddressBook();
const refreshProfile = async () =>
  (await import("../../session/KVUserInfoPBModel")).KVUserInfoPBModel.vmtgGrpmgrGetUserinfo();
const refreshMeeting = async () => (await import("../../meetings/KVMeetingUtil")).KVMeetingUtil.refreshMeeting();
const refreshAgenda = async () => (await import("../../meetings/KVMeetingUtil")).KVMeetingUtil.refreshAgenda();

export const homeTabs: readonly HomeTab[] = [
  new HomeTab({
    label: "sign_tab_meeting",
    picture: "meeting",
    load: async () => (await import("../../meetings/home/KVMeetingIndexWidget")).KVMeetingIndexWidget,
    refresh: refreshMeeting,
    reportShown: KVMeetingReport.reportNewMeetingPageShown,
  }),
  new HomeTab({
    label: "Sign_tab_record",
    picture: "schedule",
    load: async () => (await import("../../meetings/agenda/KVAgendaIndex")).KVAgendaIndex,
    refresh: refreshAgenda,
    reportShown: KVMeetingReport.reportNewMeetingAgendaShown,
  }),
  new HomeTab({
    label: "Sign_tab_contact",
    picture: "contact",
    load: async () => (await import("../../addressbook/browse/KVAddressBookWidgetIndex")).KVAddressBookWidgetIndex,
    refresh: () => Promise.all([loadAddressBook(), refreshAgenda()]),
  }),
  new HomeTab({
    label: "Sign_tab_me",
    picture: "me",
    load: async () => (await import("../../me/KVMeIndexWidget")).KVMeIndexWidget,
    refresh: refreshProfile,
    reportShown: KVMeetingReport.reportNewMeetingMePageShown,
  }),
];

/** Opens a tab. If it is already open, reloads its data. */
export function showTab(index: number): void {
  bringUpToDate(index);
  homeTabs[index]?.facts.reportShown?.();
}

/** Also called when the app or its connection is back, and after a meeting. */
export function bringUpToDate(index = TabBarManager.selectIndex): void {
  TabBarManager.select(index);
  const tab = homeTabs[index];
  if (tab) unawaited(tab.bringUpToDate(), "KVTabBar");
}
