import { KVToast } from "../../core/KVToast";
import { type Doors, openDoor } from "../../core/navigation/doors";
import { KVShareReport } from "../../core/reports/KVShareReport";
import { getLocale } from "../../core/texts/KVLocale";
import { getMeetingSummaryWithMeetingStatus } from "../core/meetingSummary";
import type { RoomController } from "../core/RoomController";

/** Opens the sheet for inviting others, as soon as the invitation is complete. */
export async function showInviteMember(room: RoomController): Promise<void> {
  KVShareReport.reportSharePageShow(5);
  const invitation = await prepareInvitation(room);
  if (invitation) await openDoor("inviteSheet", invitation, room.context);
}

/** Prepares an invitation to the open meeting. If that fails, the user is asked to try again. */
export async function prepareInvitation(room: RoomController): Promise<Doors["inviteSheet"] | undefined> {
  const { dataModel, exit } = room;
  await KVToast.whileWaiting(complete(room));
  if (exit.isLeavingRoom) return undefined;
  const meetingData = getMeetingSummaryWithMeetingStatus(dataModel.meetingInfo);
  if (meetingData) return { meetingData, meetingUrl: dataModel.meetingUrl };
  KVToast.show(getLocale("Server_Please_Try_Again"));
  return undefined;
}

/** Loads the missing details of the meeting. */
async function complete({ dataModel, loader }: RoomController): Promise<void> {
  if (!dataModel.meetingInfo) await loader.queryMeetingInfo();
  // The link is the download page's if the chat room had none yet.
  if (!dataModel.meetingUrl || dataModel.meetingUrl.endsWith("download")) await loader.queryChatRoomInfo();
}
