import { KVToast } from "../../core/KVToast";
import { openDoor } from "../../core/navigation/doors";
import { KVMeetingRoomReport } from "../../core/reports/KVMeetingRoomReport";
import { KVShareReport } from "../../core/reports/KVShareReport";
import { getLocale } from "../../core/texts/KVLocale";
import { RoomRequestModel } from "../../requests/RoomRequestModel";
import { getMeetingSummaryWithMeetingStatus } from "../core/meetingSummary";
import type { RoomController } from "../core/RoomController";

/** Opens the sheet that invites others into the meeting, as soon as it is known what it has to say. */
export async function showInviteMember({ dataModel, loader, context, exit }: RoomController): Promise<void> {
  KVMeetingRoomReport.reportMeetingRoomInviteClick();
  KVShareReport.reportSharePageShow(5);
  await KVToast.whileWaiting(
    Promise.all([
      dataModel.meetingInfo ??
        RoomRequestModel.queryMeetingInfo(dataModel).then((info) => info && dataModel.setMeetingInfo(info)),
      // The link of a meeting that nobody can join by it yet leads to the download page.
      (!dataModel.meetingUrl || dataModel.meetingUrl.endsWith("download")) && loader.queryChatRoomInfo(),
    ]),
  );
  if (exit.isLeavingRoom) return;
  const meetingData = getMeetingSummaryWithMeetingStatus(dataModel.meetingInfo);
  if (!meetingData) return KVToast.show(getLocale("Server_Please_Try_Again"));
  await openDoor("inviteSheet", { meetingData, meetingUrl: dataModel.meetingUrl }, context);
}
