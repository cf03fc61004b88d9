import { KVToast } from "../../core/KVToast";
import { openDoor } from "../../core/navigation/doors";
import { KVShareReport } from "../../core/reports/KVShareReport";
import { getLocale } from "../../core/texts/KVLocale";
import { getMeetingSummaryWithMeetingStatus } from "../core/meetingSummary";
import type { RoomController } from "../core/RoomController";

/** Opens the sheet that invites others into the meeting, as soon as it is known what it has to say. */
export async function showInviteMember(room: RoomController): Promise<void> {
  const { dataModel, context, exit } = room;
  KVShareReport.reportSharePageShow(5);
  await KVToast.whileWaiting(complete(room));
  if (exit.isLeavingRoom) return;
  const meetingData = getMeetingSummaryWithMeetingStatus(dataModel.meetingInfo);
  if (!meetingData) return KVToast.show(getLocale("Server_Please_Try_Again"));
  await openDoor("inviteSheet", { meetingData, meetingUrl: dataModel.meetingUrl }, context);
}

/** Asks again for what is not known of the meeting yet. */
async function complete({ dataModel, loader }: RoomController): Promise<void> {
  if (!dataModel.meetingInfo) await loader.queryMeetingInfo();
  // The download page stands in for a link that the chat room did not know.
  if (!dataModel.meetingUrl || dataModel.meetingUrl.endsWith("download")) await loader.queryChatRoomInfo();
}
