import { fromBinary } from "@bufbuild/protobuf";
import { beforeEach, expect, test } from "vitest";
import { allFunctions } from "../../protocol/catalogue";
import type { ValueMap } from "../../protocol/values";
import { getLocale } from "../core/texts/KVLocale";
import { connectHost } from "../platform/channels/channels";
import { recordingHost } from "../platform/channels/recordingHost";
import { RoomRequestModel } from "./RoomRequestModel";

const answers = {
  portix_service: { sendRequestWithParameters: { error: "offline", reqId: 0, sdkResCode: 0, srvResCode: -1 } },
};
let host = recordingHost(answers);

beforeEach(() => {
  host = recordingHost({ ...answers, portixlogger: { info: null }, portixtallyo: { reportMetrics: null } });
  connectHost(host);
});

const meetingId = "5";

test.each([
  ["a lock", () => RoomRequestModel.lockMeeting({ meetingId, isLock: true }), "MeetingLock", { opertype: 0 }],
  [
    "asking for the camera",
    () => RoomRequestModel.vmtgMtgmgrApplyMemberFAuthority({ meetingId, isApplyAction: true, isApplyAudioType: false }),
    "ApplyMemberFAuthority",
    { applyAction: 0, applyType: 1 },
  ],
  [
    "agreeing to a microphone",
    () =>
      RoomRequestModel.vmtgMtgmgrHostHandlerFAuthority({
        meetingId,
        applyMember: "7",
        isAgree: true,
        isApplyAudioType: true,
      }),
    "HostHandlerFAuthority",
    { applyMember: "7", handlerAction: 1, handlerType: 0 },
  ],
  [
    "the end of a whiteboard",
    () => RoomRequestModel.updateMeetingShareStatus({ meetingId, isStart: false, shareType: 16 }),
    "UpdateMeetingShareStatus",
    { operType: 1, MemberFStatus: 16 },
  ],
  [
    "refusing the camera",
    () => RoomRequestModel.operateMediaInviteVideo({ meetingId }),
    "OperateMediaInvite",
    { inviteType: 1, operateType: 0 },
  ],
  [
    "the order of videos",
    () => RoomRequestModel.updateVideoLayout({ meetingId, list: ["30", "10", "20"] }),
    "CreateLayout",
    { memberlist: ["30", "10", "20"] },
  ],
  [
    "the list of members",
    () => RoomRequestModel.queryMemberListInfo({ meetingId }),
    "QueryMeetingOnlineMemberList",
    { rows: 1000, pageIndex: 0, onlineStatusSync: false, memberlist: [] },
  ],
])("%s", async (_, ask, name, fields) => {
  expect(await ask()).toBeUndefined();
  const call = host.calls.find(({ channel }) => channel === "portix_service");
  const { mFunctionName, mRequestData } = (call?.args ?? {}) as ValueMap;
  expect(mFunctionName).toBe(`vmtgMtgmgr${name}`);
  const { request } = allFunctions.get(String(mFunctionName)) ?? {};
  expect(fromBinary(request as never, mRequestData as Uint8Array)).toMatchObject({
    meetingid: "5",
    uid: "0",
    ...fields,
  });
});

test("with `needRes` a lost connection also gives an answer, with a text for the user", async () => {
  const answer = await RoomRequestModel.reqMeetingMemberInfo({ meetingId, needRes: true });
  expect(answer).toMatchObject({ rescode: -1, description: getLocale("Sign_bad_network") });
});
