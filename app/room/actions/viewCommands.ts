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

const isShown = ({ pages }: PageStack, name: string) => pages.findLast(({ page }) => !page.overlay)?.page.name === name;

/** Beside a meeting, the button that has opened a page also closes it. */
function toggle(name: string, open: KVAbsActionCmd): KVAbsActionCmd {
  return (room) => (isShown(room.context, name) ? room.context.popToRoot() : open(room));
}

export const showOnlineList: KVAbsActionCmd = async ({ context }) => {
  if (isShown(context, "memberList")) return;
  KVMeetingReport.reportOnlineListClick();
  await openDoor("memberList", {}, context);
};

export const KVActionCmdJumpOnlineList = toggle("memberList", showOnlineList);

export const KVActionCmdJumpIM = toggle(chatPageName, async ({ context }) => {
  KVMeetingRoomReport.reportMeetingRoomChatClick();
  await openDoor("roomChat", {}, context);
});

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
