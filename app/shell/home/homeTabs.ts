import { TabBarManager } from "../../core/navigation/TabBarManager";
import { KVMeetingReport } from "../../core/reports/KVMeetingReport";
import { HomeTab } from "./HomeTab";

const placeholders = () => import("./placeholders");

export const homeTabs: readonly HomeTab[] = [
  new HomeTab(
    "sign_tab_meeting",
    "meeting",
    async () => (await import("../../meetings/home/KVMeetingIndexWidget")).KVMeetingIndexWidget,
  ),
  new HomeTab("Sign_tab_record", "schedule", async () => (await placeholders()).AgendaTab),
  new HomeTab("Sign_tab_contact", "contact", async () => (await placeholders()).ContactTab),
  new HomeTab("Sign_tab_me", "me", async () => (await placeholders()).MeTab),
];

const reportShown = [
  KVMeetingReport.reportNewMeetingPageShown,
  KVMeetingReport.reportNewMeetingAgendaShown,
  undefined,
  KVMeetingReport.reportNewMeetingMePageShown,
];

/** Brings a tab up, or the one that is up already to date. */
export function showTab(index: number): void {
  bringUpToDate(index);
  void reportShown[index]?.();
}

export function bringUpToDate(index = TabBarManager.selectIndex): void {
  TabBarManager.select(index);
  void homeTabs[index]?.open();
}
