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

/** The fields that the request path fills in where the caller does not. `context` is sent empty, or not at all. */
export type EnvelopeField = "context" | "hdr" | "uid";

/** One function of one server, with the messages that it takes and gives. */
export interface ServerFunction<Request extends DescMessage = DescMessage, Response extends DescMessage = DescMessage> {
  readonly server: string;
  readonly name: string;
  readonly envelope: readonly EnvelopeField[];
  readonly request: Request;
  readonly response: Response;
}

type Row = readonly [readonly EnvelopeField[], DescMessage, DescMessage];
type Functions<Rows extends Record<string, Row>> = {
  readonly [Name in keyof Rows]: ServerFunction<Rows[Name][1], Rows[Name][2]>;
};

function functionsOf<const Rows extends Record<string, Row>>(server: string, rows: Rows): Functions<Rows> {
  const functions = Object.entries(rows).map(([name, [envelope, request, response]]) => [
    name,
    { server, name, envelope, request, response },
  ]);
  return Object.fromEntries(functions);
}

const plain = ["hdr", "uid"] as const;
const withContext = ["context", "hdr", "uid"] as const;
const withoutUid = ["context", "hdr"] as const;
const onlyContext = ["context"] as const;
const onlyUid = ["uid"] as const;

export const MeetingService = functionsOf("kestova_meeting", {
  vmtgMtgmgrApplyMemberFAuthority: [
    plain,
    VmtgMtgmgrApplyMemberFAuthorityReqSchema,
    VmtgMtgmgrApplyMemberFAuthorityResSchema,
  ],
  vmtgMtgmgrCreateLayout: [plain, VmtgMtgmgrCreateLayoutReqSchema, VmtgMtgmgrCreateLayoutResSchema],
  vmtgMtgmgrGetPresetDoc: [plain, GetPresetDocReqSchema, GetPresetDocResSchema],
  vmtgMtgmgrHostHandlerFAuthority: [
    plain,
    VmtgMtgmgrHostHandlerFAuthorityReqSchema,
    VmtgMtgmgrHostHandlerFAuthorityResSchema,
  ],
  vmtgMtgmgrInviteMeetingMemberMedia: [plain, InviteMeetingMemberMediaReqSchema, InviteMeetingMemberMediaResSchema],
  vmtgMtgmgrMeetingCancle: [withContext, MeetingCancleReqSchema, MeetingCancleResSchema],
  vmtgMtgmgrMeetingEnd: [plain, MeetingEndReqSchema, MeetingEndResSchema],
  vmtgMtgmgrMeetingInvite: [plain, MeetingInviteReqSchema, MeetingInviteResSchema],
  vmtgMtgmgrMeetingJumpstart: [withContext, MeetingJumpstartReqSchema, MeetingJumpstartResSchema],
  vmtgMtgmgrMeetingKickoff: [plain, MeetingKickoffReqSchema, MeetingKickoffResSchema],
  vmtgMtgmgrMeetingLock: [plain, MeetingLockReqSchema, MeetingLockResSchema],
  vmtgMtgmgrMeetingModify: [withContext, MeetingModifyReqSchema, MeetingModifyResSchema],
  vmtgMtgmgrMeetingOrder: [withContext, MeetingOrderReqSchema, MeetingOrderResSchema],
  vmtgMtgmgrOperateMediaInvite: [plain, OperateMediaInviteReqSchema, OperateMediaInviteResSchema],
  vmtgMtgmgrQueryApplyMemberList: [
    plain,
    VmtgMtgmgrQueryApplyMemberListReqSchema,
    VmtgMtgmgrQueryApplyMemberListResSchema,
  ],
  vmtgMtgmgrQueryLayout: [plain, VmtgMtgmgrQueryLayoutReqSchema, VmtgMtgmgrQueryLayoutResSchema],
  vmtgMtgmgrQueryMeeting: [plain, QueryMeetingReqSchema, QueryMeetingResSchema],
  vmtgMtgmgrQueryMeetingExt: [withContext, QueryMeetingExtReqSchema, QueryMeetingExtResSchema],
  vmtgMtgmgrQueryMeetingMemberAction: [
    withContext,
    QueryMeetingMemberActionReqSchema,
    QueryMeetingMemberActionResSchema,
  ],
  vmtgMtgmgrQueryMeetingMemberInfo: [plain, QueryMeetingMemberInfoReqSchema, QueryMeetingMemberInfoResSchema],
  vmtgMtgmgrQueryMeetingMemberList: [withContext, QueryMeetingMemberListReqSchema, QueryMeetingMemberListResSchema],
  vmtgMtgmgrQueryMeetingOnlineMemberList: [plain, QueryMeetingMemberListReqSchema, QueryMeetingMemberListResSchema],
  vmtgMtgmgrQueryMeetingSchedule: [withContext, QueryMeetingScheduleReqSchema, QueryMeetingScheduleResSchema],
  vmtgMtgmgrUpdateAllMemberMedia: [plain, UpdateAllMemberMediaReqSchema, UpdateAllMemberMediaResSchema],
  vmtgMtgmgrUpdateMeetingHost: [plain, UpdateMeetingHostReqSchema, UpdateMeetingHostResSchema],
  vmtgMtgmgrUpdateMeetingMemberMedia: [plain, UpdateMeetingMemberMediaReqSchema, UpdateMeetingMemberMediaResSchema],
  vmtgMtgmgrUpdateMeetingMemberShared: [plain, UpdateMeetingMemberSharedReqSchema, UpdateMeetingMemberSharedResSchema],
  vmtgMtgmgrUpdateMeetingShareStatus: [plain, UpdateMeetingShareStatusReqSchema, UpdateMeetingShareStatusResSchema],
});

export const MeetingRoomName = functionsOf("kestova_meetingroom", {
  vmtgRoommgrQueryRoomTemplateInfo: [withoutUid, QueryRoomTemplateInfoReqSchema, QueryRoomTemplateInfoResSchema],
  vmtgRoommgrSetRoomTemplateInfo: [withoutUid, SetRoomTemplateInfoReqSchema, SetRoomTemplateInfoResSchema],
});

export const UserGroup = functionsOf("kestova_usergroup", {
  vmtgCreateBlobixToken: [onlyContext, CreateBlobixTokenReqSchema, CreateBlobixTokenResSchema],
  vmtgGrpmgrCheckSensitiveWord: [plain, CheckSensitiveWordReqSchema, CheckSensitiveWordResSchema],
  vmtgGrpmgrGetBookAddress: [plain, QueryCompanyMemberInfosReqSchema, QueryCompanyMemberInfosResSchema],
  vmtgGrpmgrGetPersonalName: [withContext, QueryBookAddressNameReqSchema, QueryBookAddressNameResSchema],
  vmtgGrpmgrGetUserinfo: [withContext, GetBaseUserInfoReqSchema, GetBaseUserInfoResSchema],
  vmtgGrpmgrSetNick: [withContext, SetUserNickReqSchema, GetBaseUserInfoResSchema],
});

export const WhiteBoardService = functionsOf("kestova_whiteboard", {
  vmtgWhiteBoardAddPage: [onlyUid, WhiteBoardAddPageReqSchema, WhiteBoardAddPageRspSchema],
  vmtgWhiteBoardCreateSession: [onlyUid, WhiteBoardCreateSessionReqSchema, WhiteBoardCreateSessionRspSchema],
  vmtgWhiteBoardEndSession: [onlyUid, WhiteBoardEndSessionReqSchema, WhiteBoardEndSessionRspSchema],
  vmtgWhiteBoardGetIntervalNotify: [
    onlyUid,
    WhiteBoardGetIntervalNotifyReqSchema,
    WhiteBoardGetIntervalNotifyRspSchema,
  ],
  vmtgWhiteBoardGetSession: [onlyUid, WhiteBoardGetSessionReqSchema, WhiteBoardGetSessionRspSchema],
  vmtgWhiteBoardGoPage: [onlyUid, WhiteBoardGoPageReqSchema, WhiteBoardGoPageRspSchema],
  vmtgWhiteBoardHeartbeat: [onlyUid, WhiteBoardHeartbeatReqSchema, WhiteBoardHeartbeatRspSchema],
  vmtgWhiteBoardLogin: [onlyUid, WhiteBoardLoginReqSchema, WhiteBoardLoginRspSchema],
  vmtgWhiteBoardLoginOut: [onlyUid, WhiteBoardLoginOutReqSchema, WhiteBoardLoginOutRspSchema],
  vmtgWhiteBoardPaint: [onlyUid, WhiteBoardPaintReqSchema, WhiteBoardPaintRspSchema],
  vmtgWhiteBoardUndoPaint: [onlyUid, WhiteBoardUndoPaintReqSchema, WhiteBoardUndoPaintRspSchema],
});

/** All functions by name. Names are unique across the servers. */
export const allFunctions: ReadonlyMap<string, ServerFunction> = new Map(
  [MeetingService, MeetingRoomName, UserGroup, WhiteBoardService].flatMap((functions) => Object.entries(functions)),
);
