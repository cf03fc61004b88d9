import { unawaited } from "../../core/log/KVLogger";
import { type HomeTabName, homeTabNames, TabBarManager } from "../../core/navigation/TabBarManager";
import { KVMeetingReport } from "../../core/reports/KVMeetingReport";
import { HomeTab, type HomeTabFacts } from "./HomeTab";

/** Loads the address book. Users without a company load nothing more than this. */
export const loadAddressBook = async () =>
  (await import("../../addressbook/book/KVAddressBook")).KVAddressBook.loadAddressBook();
const refreshProfile = async () =>
  (await import("../../session/KVUserInfoPBModel")).KVUserInfoPBModel.vmtgGrpmgrGetUserinfo();
const refreshMeeting = async () => (await import("../../meetings/KVMeetingUtil")).KVMeetingUtil.refreshMeeting();
const refreshAgenda = async () => (await import("../../meetings/KVMeetingUtil")).KVMeetingUtil.refreshAgenda();

const facts: Record<HomeTabName, HomeTabFacts> = {
  meeting: {
    label: "sign_tab_meeting",
    load: async () => (await import("../../meetings/home/KVMeetingIndexWidget")).KVMeetingIndexWidget,
    refresh: refreshMeeting,
    reportShown: KVMeetingReport.reportNewMeetingPageShown,
  },
  schedule: {
    label: "Sign_tab_record",
    load: async () => (await import("../../meetings/agenda/KVAgendaIndex")).KVAgendaIndex,
    refresh: refreshAgenda,
    reportShown: KVMeetingReport.reportNewMeetingAgendaShown,
  },
  contact: {
    label: "Sign_tab_contact",
    load: async () => (await import("../../addressbook/browse/KVAddressBookWidgetIndex")).KVAddressBookWidgetIndex,
    refresh: () => Promise.all([loadAddressBook(), refreshAgenda()]),
  },
  me: {
    label: "Sign_tab_me",
    load: async () => (await import("../../me/KVMeIndexWidget")).KVMeIndexWidget,
    refresh: refreshProfile,
    reportShown: KVMeetingReport.reportNewMeetingMePageShown,
  },
};

export const homeTabs = homeTabNames.map((name) => new HomeTab(name, facts[name]));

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
