import type { DescMessage } from "@bufbuild/protobuf";
import {
  GetPresetDocReqSchema,
  GetPresetDocResSchema,
  InviteMeetingMemberMediaReqSchema,
  InviteMeetingMemberMediaResSchema,
  MeetingCancleReqSchema,
  MeetingCancleResSchema,
  MeetingEndReqSchema,
  MeetingEndResSchema,
  MeetingInviteReqSchema,
  MeetingInviteResSchema,
  MeetingJumpstartReqSchema,
  MeetingJumpstartResSchema,
  MeetingKickoffReqSchema,
  MeetingKickoffResSchema,
  MeetingLockReqSchema,
  MeetingLockResSchema,
  MeetingModifyReqSchema,
  MeetingModifyResSchema,
  MeetingOrderReqSchema,
  MeetingOrderResSchema,
  OperateMediaInviteReqSchema,
  OperateMediaInviteResSchema,
  QueryMeetingExtReqSchema,
  QueryMeetingExtResSchema,
  QueryMeetingMemberActionReqSchema,
  QueryMeetingMemberActionResSchema,
  QueryMeetingMemberInfoReqSchema,
  QueryMeetingMemberInfoResSchema,
  QueryMeetingMemberListReqSchema,
  QueryMeetingMemberListResSchema,
  QueryMeetingReqSchema,
  QueryMeetingResSchema,
  QueryMeetingScheduleReqSchema,
  QueryMeetingScheduleResSchema,
  UpdateAllMemberMediaReqSchema,
  UpdateAllMemberMediaResSchema,
  UpdateMeetingHostReqSchema,
  UpdateMeetingHostResSchema,
  UpdateMeetingMemberMediaReqSchema,
  UpdateMeetingMemberMediaResSchema,
  UpdateMeetingMemberSharedReqSchema,
  UpdateMeetingMemberSharedResSchema,
  UpdateMeetingShareStatusReqSchema,
  UpdateMeetingShareStatusResSchema,
  VmtgMtgmgrApplyMemberFAuthorityReqSchema,
  VmtgMtgmgrApplyMemberFAuthorityResSchema,
  VmtgMtgmgrCreateLayoutReqSchema,
  VmtgMtgmgrCreateLayoutResSchema,
  VmtgMtgmgrHostHandlerFAuthorityReqSchema,
  VmtgMtgmgrHostHandlerFAuthorityResSchema,
  VmtgMtgmgrQueryApplyMemberListReqSchema,
  VmtgMtgmgrQueryApplyMemberListResSchema,
  VmtgMtgmgrQueryLayoutReqSchema,
  VmtgMtgmgrQueryLayoutResSchema,
} from "./generated/meeting_pb";
import {
  QueryRoomTemplateInfoReqSchema,
  QueryRoomTemplateInfoResSchema,
  SetRoomTemplateInfoReqSchema,
  SetRoomTemplateInfoResSchema,
} from "./generated/meetingroom_pb";
import {
  CheckSensitiveWordReqSchema,
  CheckSensitiveWordResSchema,
  CreateBlobixTokenReqSchema,
  CreateBlobixTokenResSchema,
  GetBaseUserInfoReqSchema,
  GetBaseUserInfoResSchema,
  QueryBookAddressNameReqSchema,
  QueryBookAddressNameResSchema,
  QueryCompanyMemberInfosReqSchema,
  QueryCompanyMemberInfosResSchema,
  SetUserNickReqSchema,
} from "./generated/usergroup_pb";
import {
  WhiteBoardAddPageReqSchema,
  WhiteBoardAddPageRspSchema,
  WhiteBoardCreateSessionReqSchema,
  WhiteBoardCreateSessionRspSchema,
  WhiteBoardEndSessionReqSchema,
  WhiteBoardEndSessionRspSchema,
  WhiteBoardGetIntervalNotifyReqSchema,
  WhiteBoardGetIntervalNotifyRspSchema,
  WhiteBoardGetSessionReqSchema,
  WhiteBoardGetSessionRspSchema,
  WhiteBoardGoPageReqSchema,
  WhiteBoardGoPageRspSchema,
  WhiteBoardHeartbeatReqSchema,
  WhiteBoardHeartbeatRspSchema,
  WhiteBoardLoginOutReqSchema,
  WhiteBoardLoginOutRspSchema,
  WhiteBoardLoginReqSchema,
  WhiteBoardLoginRspSchema,
  WhiteBoardPaintReqSchema,
  WhiteBoardPaintRspSchema,
  WhiteBoardUndoPaintReqSchema,
  WhiteBoardUndoPaintRspSchema,
} from "./generated/whiteboard_pb";

/**
 * How a request gets its header: stamped by the request path, set by whoever builds the request, or none because the
 * message has no such field.
 */
export type HeaderForm = "stamped" | "own" | "none";

/** One function of one server, with the messages that it takes and gives. */
export interface ServerFunction<Request extends DescMessage = DescMessage, Response extends DescMessage = DescMessage> {
  readonly server: string;
  readonly name: string;
  readonly header: HeaderForm;
  readonly request: Request;
  readonly response: Response;
}

type Row = readonly [HeaderForm, DescMessage, DescMessage];
type Functions<Rows extends Record<string, Row>> = {
  readonly [Name in keyof Rows]: ServerFunction<Rows[Name][1], Rows[Name][2]>;
};

function functionsOf<const Rows extends Record<string, Row>>(server: string, rows: Rows): Functions<Rows> {
  const functions = Object.entries(rows).map(([name, [header, request, response]]) => [
    name,
    { server, name, header, request, response },
  ]);
  return Object.fromEntries(functions);
}

export const MeetingService = functionsOf("kestova_meeting", {
  vmtgMtgmgrApplyMemberFAuthority: [
    "stamped",
    VmtgMtgmgrApplyMemberFAuthorityReqSchema,
    VmtgMtgmgrApplyMemberFAuthorityResSchema,
  ],
  vmtgMtgmgrCreateLayout: ["stamped", VmtgMtgmgrCreateLayoutReqSchema, VmtgMtgmgrCreateLayoutResSchema],
  vmtgMtgmgrGetPresetDoc: ["stamped", GetPresetDocReqSchema, GetPresetDocResSchema],
  vmtgMtgmgrHostHandlerFAuthority: [
    "stamped",
    VmtgMtgmgrHostHandlerFAuthorityReqSchema,
    VmtgMtgmgrHostHandlerFAuthorityResSchema,
  ],
  vmtgMtgmgrInviteMeetingMemberMedia: ["stamped", InviteMeetingMemberMediaReqSchema, InviteMeetingMemberMediaResSchema],
  vmtgMtgmgrMeetingCancle: ["own", MeetingCancleReqSchema, MeetingCancleResSchema],
  vmtgMtgmgrMeetingEnd: ["stamped", MeetingEndReqSchema, MeetingEndResSchema],
  vmtgMtgmgrMeetingInvite: ["stamped", MeetingInviteReqSchema, MeetingInviteResSchema],
  vmtgMtgmgrMeetingJumpstart: ["own", MeetingJumpstartReqSchema, MeetingJumpstartResSchema],
  vmtgMtgmgrMeetingKickoff: ["stamped", MeetingKickoffReqSchema, MeetingKickoffResSchema],
  vmtgMtgmgrMeetingLock: ["stamped", MeetingLockReqSchema, MeetingLockResSchema],
  vmtgMtgmgrMeetingModify: ["own", MeetingModifyReqSchema, MeetingModifyResSchema],
  vmtgMtgmgrMeetingOrder: ["own", MeetingOrderReqSchema, MeetingOrderResSchema],
  vmtgMtgmgrOperateMediaInvite: ["stamped", OperateMediaInviteReqSchema, OperateMediaInviteResSchema],
  vmtgMtgmgrQueryApplyMemberList: [
    "stamped",
    VmtgMtgmgrQueryApplyMemberListReqSchema,
    VmtgMtgmgrQueryApplyMemberListResSchema,
  ],
  vmtgMtgmgrQueryLayout: ["stamped", VmtgMtgmgrQueryLayoutReqSchema, VmtgMtgmgrQueryLayoutResSchema],
  vmtgMtgmgrQueryMeeting: ["stamped", QueryMeetingReqSchema, QueryMeetingResSchema],
  vmtgMtgmgrQueryMeetingExt: ["own", QueryMeetingExtReqSchema, QueryMeetingExtResSchema],
  vmtgMtgmgrQueryMeetingMemberAction: ["own", QueryMeetingMemberActionReqSchema, QueryMeetingMemberActionResSchema],
  vmtgMtgmgrQueryMeetingMemberInfo: ["stamped", QueryMeetingMemberInfoReqSchema, QueryMeetingMemberInfoResSchema],
  vmtgMtgmgrQueryMeetingMemberList: ["own", QueryMeetingMemberListReqSchema, QueryMeetingMemberListResSchema],
  vmtgMtgmgrQueryMeetingOnlineMemberList: ["stamped", QueryMeetingMemberListReqSchema, QueryMeetingMemberListResSchema],
  vmtgMtgmgrQueryMeetingSchedule: ["own", QueryMeetingScheduleReqSchema, QueryMeetingScheduleResSchema],
  vmtgMtgmgrUpdateAllMemberMedia: ["stamped", UpdateAllMemberMediaReqSchema, UpdateAllMemberMediaResSchema],
  vmtgMtgmgrUpdateMeetingHost: ["stamped", UpdateMeetingHostReqSchema, UpdateMeetingHostResSchema],
  vmtgMtgmgrUpdateMeetingMemberMedia: ["stamped", UpdateMeetingMemberMediaReqSchema, UpdateMeetingMemberMediaResSchema],
  vmtgMtgmgrUpdateMeetingMemberShared: [
    "stamped",
    UpdateMeetingMemberSharedReqSchema,
    UpdateMeetingMemberSharedResSchema,
  ],
  vmtgMtgmgrUpdateMeetingShareStatus: ["stamped", UpdateMeetingShareStatusReqSchema, UpdateMeetingShareStatusResSchema],
});

export const MeetingRoomName = functionsOf("kestova_meetingroom", {
  vmtgRoommgrQueryRoomTemplateInfo: ["stamped", QueryRoomTemplateInfoReqSchema, QueryRoomTemplateInfoResSchema],
  vmtgRoommgrSetRoomTemplateInfo: ["stamped", SetRoomTemplateInfoReqSchema, SetRoomTemplateInfoResSchema],
});

export const UserGroup = functionsOf("kestova_usergroup", {
  vmtgCreateBlobixToken: ["none", CreateBlobixTokenReqSchema, CreateBlobixTokenResSchema],
  vmtgGrpmgrCheckSensitiveWord: ["stamped", CheckSensitiveWordReqSchema, CheckSensitiveWordResSchema],
  vmtgGrpmgrGetBookAddress: ["stamped", QueryCompanyMemberInfosReqSchema, QueryCompanyMemberInfosResSchema],
  vmtgGrpmgrGetPersonalName: ["stamped", QueryBookAddressNameReqSchema, QueryBookAddressNameResSchema],
  vmtgGrpmgrGetUserinfo: ["stamped", GetBaseUserInfoReqSchema, GetBaseUserInfoResSchema],
  vmtgGrpmgrSetNick: ["stamped", SetUserNickReqSchema, GetBaseUserInfoResSchema],
});

export const WhiteBoardService = functionsOf("kestova_whiteboard", {
  vmtgWhiteBoardAddPage: ["none", WhiteBoardAddPageReqSchema, WhiteBoardAddPageRspSchema],
  vmtgWhiteBoardCreateSession: ["none", WhiteBoardCreateSessionReqSchema, WhiteBoardCreateSessionRspSchema],
  vmtgWhiteBoardEndSession: ["none", WhiteBoardEndSessionReqSchema, WhiteBoardEndSessionRspSchema],
  vmtgWhiteBoardGetIntervalNotify: ["none", WhiteBoardGetIntervalNotifyReqSchema, WhiteBoardGetIntervalNotifyRspSchema],
  vmtgWhiteBoardGetSession: ["none", WhiteBoardGetSessionReqSchema, WhiteBoardGetSessionRspSchema],
  vmtgWhiteBoardGoPage: ["none", WhiteBoardGoPageReqSchema, WhiteBoardGoPageRspSchema],
  vmtgWhiteBoardHeartbeat: ["none", WhiteBoardHeartbeatReqSchema, WhiteBoardHeartbeatRspSchema],
  vmtgWhiteBoardLogin: ["none", WhiteBoardLoginReqSchema, WhiteBoardLoginRspSchema],
  vmtgWhiteBoardLoginOut: ["none", WhiteBoardLoginOutReqSchema, WhiteBoardLoginOutRspSchema],
  vmtgWhiteBoardPaint: ["none", WhiteBoardPaintReqSchema, WhiteBoardPaintRspSchema],
  vmtgWhiteBoardUndoPaint: ["none", WhiteBoardUndoPaintReqSchema, WhiteBoardUndoPaintRspSchema],
});

/** Every function, by its name. No two servers share one. */
export const allFunctions: ReadonlyMap<string, ServerFunction> = new Map(
  [MeetingService, MeetingRoomName, UserGroup, WhiteBoardService].flatMap((functions) => Object.entries(functions)),
);
