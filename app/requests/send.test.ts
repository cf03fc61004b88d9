import { create, fromBinary, toBinary } from "@bufbuild/protobuf";
import { afterEach, beforeEach, expect, test } from "vitest";
import { allFunctions, MeetingRoomName, MeetingService, UserGroup, WhiteBoardService } from "../../protocol/catalogue";
import { MeetingLockReqSchema, MeetingLockResSchema } from "../../protocol/generated/meeting_pb";
import { WhiteBoardGoPageRspSchema } from "../../protocol/generated/whiteboard_pb";
import type { ValueMap } from "../../protocol/values";
import { PortixServiceError } from "../bridges/PortixService";
import { meetingRoomManager } from "../core/KVMeetingRoomManager";
import { signedIn } from "../core/signedIn";
import { KVLocaleManager } from "../core/texts/KVLocaleManager";
import { connectHost } from "../platform/channels/channels";
import { PlatformError } from "../platform/channels/Host";
import { type RecordingHost, recordingHost } from "../platform/channels/recordingHost";
import { send, toNothing, toRefusal } from "./send";

const lock = MeetingService.vmtgMtgmgrMeetingLock;
let host: RecordingHost;

/** The service gives this answer to every request. */
function answering(reply: unknown): void {
  host = recordingHost({
    portix_service: { sendRequestWithParameters: reply },
    portixlogger: { info: null, error: null, debug: null },
    portixtallyo: { reportMetrics: null },
  });
  connectHost(host);
}

const success = (bytes: Uint8Array) => ({ mResponseData: bytes, mServerHeaders: {}, mResCode: 0 });
const calls = (channel: string) =>
  host.calls.filter((call) => call.channel === channel).map(({ args }) => args as ValueMap);
const sent = () => calls("portix_service")[0]?.mRequestData as Uint8Array;

beforeEach(() => {
  KVLocaleManager.localeManager.setLocale("en_US");
  answering(success(new Uint8Array()));
});

afterEach(() => {
  signedIn.clear();
  meetingRoomManager.leave();
});

test("a request contains the user, his meeting and the default header", async () => {
  await send(lock, { meetingid: "5", opertype: 0 });
  signedIn.change({ uid: "7", areaCode: 86, companyId: "3" });
  meetingRoomManager.setMeetingId("123456755012345678");
  await send(lock, { meetingid: "5", opertype: 0 });
  const headers = calls("portix_service").map(({ mClientHeaders }) => mClientHeaders);
  const fixed = { appType: "3", appid: "1234567890", lcid: "en_US" };
  expect(headers).toEqual([
    { ...fixed, MeetingId: "0", UidAreaCode: "0", ComId: "0" },
    { ...fixed, MeetingId: "123456755012345678", UidAreaCode: "86", ComId: "3" },
  ]);
  const request = fromBinary(MeetingLockReqSchema, calls("portix_service")[1]?.mRequestData as Uint8Array);
  expect(request).toMatchObject({ uid: "7", meetingid: "5", opertype: 0, hdr: { appType: 2, appid: "1234567890" } });
});

test.each([
  [
    "a template query starts with an empty context",
    () => send(MeetingRoomName.vmtgRoommgrQueryRoomTemplateInfo, { request: "7" }),
    /^0a0012/,
  ],
  ["a lock has none", () => send(lock, {}), /^12/],
  [
    "an upload token is asked for without header and uid",
    () => send(UserGroup.vmtgCreateBlobixToken, { bucket: "b" }),
    /^0a001a0162$/,
  ],
  ["a whiteboard request has no header", () => send(WhiteBoardService.vmtgWhiteBoardGoPage, {}), /^1800$/],
])("%s", async (_, ask, bytes) => {
  await ask();
  expect(Buffer.from(sent()).toString("hex")).toMatch(bytes);
});

test("every request message has the fields that `send` fills in", () => {
  for (const { name, envelope, request } of allFunctions.values()) {
    for (const field of envelope) expect(request.field, name).toHaveProperty(field);
  }
});

test.each([
  ["success", 0, "whatever", "Succeed"],
  ["a known refusal", 3630013, "whatever", "Meeting locked"],
  ["an unknown one", 3699999, "Not on Mondays", "Not on Mondays"],
])("the text of %s", async (_, rescode, description, text) => {
  answering(success(toBinary(MeetingLockResSchema, create(MeetingLockResSchema, { rescode, description }))));
  expect(await send(lock, {})).toMatchObject({ rescode, description: text });
  answering(
    success(toBinary(WhiteBoardGoPageRspSchema, create(WhiteBoardGoPageRspSchema, { rescode, errMsg: description }))),
  );
  expect(await send(WhiteBoardService.vmtgWhiteBoardGoPage, {})).toMatchObject({ rescode, errMsg: text });
});

test.each([
  ["the SDK refuses", { error: "busy", reqId: 7, sdkResCode: 3, srvResCode: 0 }, 3, "0"],
  ["the server does not know it", { error: "what?", reqId: 0, sdkResCode: 0, srvResCode: -1 }, -1, "-1"],
  ["the host answers nonsense", 5, -1, "-1"],
  ["the connection is lost", new PlatformError("lost", "No connection"), -1, "-1"],
  ["the answer is cut short", success(Uint8Array.of(0x1a, 9, 65)), -1, "0"],
])("a request fails when %s", async (_, reply, rescode, metric) => {
  answering(reply);
  await expect(send(lock, {})).rejects.toThrow(PortixServiceError);
  expect(await send(lock, {}).catch(toRefusal(lock))).toMatchObject({ rescode, description: "Network is unavailable" });
  expect(await send(lock, {}).catch(toNothing)).toBeUndefined();
  await host.settle();
  expect(calls("portixtallyo").map(({ uri, ret }) => [uri, ret])).toEqual(
    Array(3).fill(["biz/kestova_meeting/vmtgMtgmgrMeetingLock", metric]),
  );
});

test("an invalid number is a programming error, and nothing is sent", async () => {
  const kickoff = send(MeetingService.vmtgMtgmgrMeetingKickoff, { member: "abc" });
  await expect(kickoff.catch(toNothing)).rejects.not.toBeInstanceOf(PortixServiceError);
  expect(calls("portix_service")).toEqual([]);
});

test("the log shows a request without its content", async () => {
  await send(MeetingService.vmtgMtgmgrMeetingOrder, { templateInfo: { joinpasswd: "654321" } });
  await host.settle();
  const lines = calls("portixlogger").map(({ msg }) => String(msg));
  expect(lines[0]).toMatch(
    /^req-->\{.*"mServerName":"kestova_meeting","mFunctionName":"vmtgMtgmgrMeetingOrder".*<\d+ bytes>/,
  );
  expect(lines.join()).not.toContain("654321");
});
