import { KVToast } from "../../core/KVToast";
import { openDoor } from "../../core/navigation/doors";
import { KVMeetingReport } from "../../core/reports/KVMeetingReport";
import { KVMeetingRoomReport } from "../../core/reports/KVMeetingRoomReport";
import { getLocale } from "../../core/texts/KVLocale";
import type { KVAbsActionCmd } from "./KVActionInvoker";

/** Shows a member, or his shared screen, alone; without a uid it shows all again. */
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

/** What else can be done in the room. Whoever joined with his voice alone has none of it. */
export const showMeetingMore: KVAbsActionCmd = async ({ context, dataModel }) => {
  if (dataModel.self.isOnlyAudioUser) {
    KVToast.show(getLocale("Audio_not_open"));
    return;
  }
  KVMeetingReport.reportShareClickShow();
  KVMeetingRoomReport.reportMeetingRoomMoreClick();
  await openDoor("moreMenu", {}, context);
};
