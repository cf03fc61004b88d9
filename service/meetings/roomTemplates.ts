import { MeetingRoomName } from "../../protocol/catalogue";
import { RequestType } from "../../protocol/generated/global_pb";
import { type Answered, checkLength, forAccounts } from "../calls/define";
import { Refusal } from "../ground/results";
import { templateOf } from "../store/meetings";
import { keepTemplate, templateOfAccount } from "../store/templates";
import { organisedMeeting } from "./meetingAccess";
import { checkTemplate } from "./meetingLimits";

const query = forAccounts(MeetingRoomName.vmtgRoommgrQueryRoomTemplateInfo, ({ request, requestType }, caller) => {
  const { service, uid } = caller;
  if (requestType === RequestType.RoomID) return { templateInfo: templateOf(organisedMeeting(caller, request)) };
  if (requestType !== RequestType.UID) throw new Refusal(3600001);
  if (request !== uid) throw new Refusal(3630002);
  return { templateInfo: templateOfAccount(service.store, uid, service.settings.maxMembers) };
});

const change = forAccounts(MeetingRoomName.vmtgRoommgrSetRoomTemplateInfo, (message, { service, uid }) => {
  const { request, requestType, templateInfo } = message;
  if (requestType !== RequestType.UID || request !== uid) throw new Refusal(3630002);
  if (!templateInfo) throw new Refusal(3600001);
  const { store, settings } = service;
  checkLength(templateInfo.roomname);
  checkTemplate(templateInfo, templateOfAccount(store, uid, settings.maxMembers));
  keepTemplate(store, uid, templateInfo, settings.maxMembers);
  return { templateInfo };
});

export const roomTemplates: Answered[] = [query, change];
