import { KVToast } from "../../core/KVToast";
import { openDoor } from "../../core/navigation/doors";
import type { PageStack } from "../../core/navigation/PageStack";
import { KVMeetingReport } from "../../core/reports/KVMeetingReport";
import { KVMeetingRoomReport } from "../../core/reports/KVMeetingRoomReport";
import { getLocale } from "../../core/texts/KVLocale";
import { chatPageName } from "../core/chat/IMMessageBaseModel";
import type { KVAbsActionCmd } from "./KVActionInvoker";

/** Shows a member or his shared screen in full screen. Without a uid, it ends full screen. */
export function KVActionCmdFullScreen(uid?: string): KVAbsActionCmd {
  return ({ dataModel }) => dataModel.video.setFullScreenId(uid);
}

/** Whether the user sees that page. Beside a meeting, the button that has opened it also closes it. */
const isShown = ({ pages }: PageStack, name: string) => pages.findLast(({ page }) => !page.overlay)?.page.name === name;

export const KVActionCmdJumpIM: KVAbsActionCmd = async ({ context }) => {
  if (isShown(context, chatPageName)) return context.popToRoot();
  KVMeetingRoomReport.reportMeetingRoomChatClick();
  await openDoor("roomChat", {}, context);
};

export const KVActionCmdJumpOnlineList: KVAbsActionCmd = async ({ context }) => {
  if (isShown(context, "memberList")) return context.popToRoot();
  KVMeetingReport.reportOnlineListClick();
  await openDoor("memberList", {}, context);
};

/** Opens the menu "More". Not available to members who joined with audio only. */
export const showMeetingMore: KVAbsActionCmd = async ({ context, dataModel }) => {
  if (dataModel.self.isOnlyAudioUser) {
    KVToast.show(getLocale("Audio_not_open"));
    return;
  }
  KVMeetingReport.reportShareClickShow();
  KVMeetingRoomReport.reportMeetingRoomMoreClick();
  await openDoor("moreMenu", {}, context);
};
