import { KVToast } from "../../core/KVToast";
import { type Doors, openDoor } from "../../core/navigation/doors";
import { KVShareReport } from "../../core/reports/KVShareReport";
import { getLocale } from "../../core/texts/KVLocale";
import { getMeetingSummaryWithMeetingStatus } from "../core/meetingSummary";
import type { RoomController } from "../core/RoomController";

/** Opens the sheet that invites others into the meeting, as soon as it is known what it has to say. */
export async function showInviteMember(room: RoomController): Promise<void> {
  KVShareReport.reportSharePageShow(5);
  const invitation = await prepareInvitation(room);
  if (invitation) await openDoor("inviteSheet", invitation, room.context);
}

/** What an invitation to the open meeting has to say. Without it the user is told to try again. */
export async function prepareInvitation(room: RoomController): Promise<Doors["inviteSheet"] | undefined> {
  const { dataModel, exit } = room;
  await KVToast.whileWaiting(complete(room));
  if (exit.isLeavingRoom) return undefined;
  const meetingData = getMeetingSummaryWithMeetingStatus(dataModel.meetingInfo);
  if (meetingData) return { meetingData, meetingUrl: dataModel.meetingUrl };
  KVToast.show(getLocale("Server_Please_Try_Again"));
  return undefined;
}

/** Asks again for what is not known of the meeting yet. */
async function complete({ dataModel, loader }: RoomController): Promise<void> {
  if (!dataModel.meetingInfo) await loader.queryMeetingInfo();
  // The download page stands in for a link that the chat room did not know.
  if (!dataModel.meetingUrl || dataModel.meetingUrl.endsWith("download")) await loader.queryChatRoomInfo();
}
