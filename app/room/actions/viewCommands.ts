import { KVToast } from "../../core/KVToast";
import { openDoor } from "../../core/navigation/doors";
import { KVMeetingReport } from "../../core/reports/KVMeetingReport";
import { KVMeetingRoomReport } from "../../core/reports/KVMeetingRoomReport";
import { getLocale } from "../../core/texts/KVLocale";
import type { KVAbsActionCmd } from "./KVActionInvoker";

/** Shows a member or his shared screen in full screen. Without a uid, it ends full screen. */
export function KVActionCmdFullScreen(uid?: string): KVAbsActionCmd {
  return ({ dataModel }) => dataModel.video.setFullScreenId(uid);
}

export const KVActionCmdJumpIM: KVAbsActionCmd = async ({ context }) => {
  KVMeetingRoomReport.reportMeetingRoomChatClick();
  await openDoor("roomChat", {}, context);
};

export const KVActionCmdJumpOnlineList: KVAbsActionCmd = async ({ context }) => {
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
