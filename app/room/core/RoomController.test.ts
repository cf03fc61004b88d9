import { create, type DescMessage, type MessageInitShape, toBinary } from "@bufbuild/protobuf";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { VmtgMtgmgrMeetingLockSchema, VmtgMtgmgrUpdateRoletypeSchema } from "../../../protocol/generated/broadcast_pb";
import type { ValueMap } from "../../../protocol/values";
import { meetingRoomManager } from "../../core/KVMeetingRoomManager";
import { KVToast } from "../../core/KVToast";
import { GlobalStatic } from "../../core/navigation/GlobalStatic";
import { PageStack } from "../../core/navigation/PageStack";
import { KVPermissionUtil } from "../../core/phone/KVPermissionUtil";
import { signedIn } from "../../core/signedIn";
import { KVLocaleManager } from "../../core/texts/KVLocaleManager";
import { connectHost } from "../../platform/channels/channels";
import { type RecordingHost, recordingHost } from "../../platform/channels/recordingHost";
import { devices } from "../../platform/device/devices";
import { testServer } from "../../requests/testServer";
import { keptName } from "../../session/keptName";
import { UserModel } from "../../session/UserModel";
import { RoomController } from "./RoomController";

const facts = { meetingId: "5", roomId: "6", channelId: "8" };
const sonariOperations = `joinRoom leaveRoom stopVideoPreview startVideoPreview switchFrontCamera
  stopAllRemoteAudioStreams stopLocalAudioStream stopLocalVideoStream setVideoCaptureOrientation enableBeauty
  setLocalVideoMirrorMode setAudioVolumeIndication enableCaptureVolumeIndication setRoomMode setMediaMode setAudioConfig
  setRemotePlayType switchAudioDenoise setAudioDenoiseMaskValue`.split(/\s+/);

let host: RecordingHost;
/** The engine's answers. */
let sonari: Record<string, unknown>;
/** The server's answers about the user, one after the other. `undefined` is a lost answer. */
let ownRecords: (object | undefined)[];
/** The answers to requests for a media ticket. One without `opt` is a lost answer. */
let tickets: { opt?: string }[];
/** Steps of the join that wait until the test continues them. */
let held: Map<string, Promise<unknown>>;
const dialogs = {
  askForCamera: vi.fn(() => ({ isOpen: true, remove() {} })),
  askForName: vi.fn(),
  tellRoleChange: vi.fn(),
};

function hold(step: string): () => void {
  let goOn = () => {};
  held.set(step, new Promise<void>((resolve) => (goOn = resolve)));
  return () => goOn();
}

GlobalStatic.context.push({ draw: () => "home" });

beforeEach(() => {
  vi.clearAllMocks();
  KVLocaleManager.localeManager.setLocale("en_US");
  held = new Map();
  ownRecords = [{ memberStatus: { MemberFStatus: 3, MemberFAuthority: 3 } }];
  tickets = [{ opt: "ticket" }];
  const chat = { success: true, code: 0, respMsg: "", data: null };
  sonari = Object.fromEntries(sonariOperations.map((operation) => [operation, 0]));
  sonari.joinRoom = () => held.get("the media room")?.then(() => 0) ?? 0;
  host = recordingHost({
    portixsonari: sonari,
    portix_chatto: { leaveChatRoom: chat, close: chat, setUserInfoInChatRoom: chat },
    portix_service: {
      sendRequestWithParameters: testServer({
        QueryMeetingMemberInfo: async () => {
          await held.get("the own record");
          return ownRecords.shift();
        },
        QueryMeeting: () => ({}),
      }),
    },
    portix_acctra: {
      getOptWithParameters: async () => {
        await held.get("the ticket");
        return tickets.shift();
      },
      anonymousLogout: null,
      logoutWithParameters: null,
    },
    portixtallyo: { reportTimesEvent: null, reportMetrics: null },
    portixlogger: { info: null, error: null, debug: null },
    kv_local_plugin: { stopIOSScreenRecord: null },
  });
  connectHost(host);
  signedIn.change({ uid: "7", isAnonymous: false });
  vi.spyOn(KVPermissionUtil, "checkDevices").mockImplementation(async () => {
    await held.get("the permission");
    return { camera: true, microphone: true };
  });
});

afterEach(() => {
  GlobalStatic.context.popToRoot();
  KVToast.loadingDismiss();
  vi.restoreAllMocks();
});

/** A room on the app's stack, as the router opens it. */
function openRoom(more = {}): RoomController {
  const room = new RoomController({ ...facts, ...more }, new PageStack(), dialogs);
  GlobalStatic.context.push({ draw: () => "room", dispose: () => room.dispose() });
  return room;
}

/** Several turns, as reading preferences takes some. */
async function settle(): Promise<void> {
  for (let turn = 0; turn < 10; turn += 1) {
    await new Promise((resolve) => setTimeout(resolve));
    await host.settle();
  }
}

const mediaCalls = () =>
  host.calls.map(({ method }) => method).filter((method) => method === "joinRoom" || method === "leaveRoom");

test("joining a room joins the media room once", async () => {
  const room = openRoom();
  await settle();
  expect(mediaCalls()).toEqual(["joinRoom"]);
  expect(host.calls.find(({ method }) => method === "joinRoom")?.args).toEqual({
    token: "ticket",
    roomName: "8",
    uid: "7",
  });
  expect(room.exit.isLeavingRoom).toBe(false);
});

test("after a reload, a guest is asked for his name again only if he has not confirmed it", async () => {
  signedIn.change({ isAnonymous: true });
  openRoom({ source: "fromLink" });
  await settle();
  expect(keptName.in("5")).toBe("");
  const [{ defaultName, onCheckNameIsValid }] = dialogs.askForName.mock.lastCall ?? [];
  onCheckNameIsValid(defaultName, { remove() {} });
  for (const _ of ["first reload", "second reload"]) {
    expect(keptName.in("5")).toBe("User7");
    openRoom({ source: "fromLink", nick: keptName.in("5") });
    await settle();
  }
  expect(dialogs.askForName).toHaveBeenCalledTimes(1);
});

test("a name that a user has changed in a meeting outlives a reload, but not his leaving", async () => {
  const { loader } = openRoom({ nick: "Anna" });
  await settle();
  loader.setChatRoomNick("Anna, Sales");
  expect(keptName.in("5")).toBe("Anna, Sales");
  GlobalStatic.context.popToRoot();
  expect(keptName.in("5")).toBe("");
});

test.each([
  ["the permission", ["joinRoom", "leaveRoom"]],
  ["the own record", ["joinRoom", "leaveRoom"]],
  ["the ticket", ["leaveRoom"]],
  ["the media room", ["joinRoom", "leaveRoom", "leaveRoom"]],
])("a user who leaves while the join waits for %s is out of the meeting", async (step, calls) => {
  const goOn = hold(step);
  openRoom();
  await settle();
  GlobalStatic.context.popToRoot();
  goOn();
  await settle();
  expect(mediaCalls()).toEqual(calls);
});

test.each([
  ["are closed at once", false],
  ["stay open if he is already in the next meeting", true],
])("devices that a user allows only after he has left %s", async (_, isInNext) => {
  const closeUnused = vi.spyOn(devices, "closeUnused");
  const allow = hold("the permission");
  openRoom();
  await settle();
  GlobalStatic.context.popToRoot();
  if (isInNext) meetingRoomManager.joinMeeting("9");
  allow();
  await settle();
  expect(closeUnused).toHaveBeenCalledTimes(isInNext ? 0 : 1);
  meetingRoomManager.leave();
});

test("a user who is asked whether to leave is asked about his camera only if he stays", async () => {
  const allow = hold("the permission");
  const { exit, context } = openRoom();
  exit.onCloseAlertShow();
  allow();
  await settle();
  expect(dialogs.askForCamera).not.toHaveBeenCalled();
  context.top?.remove();
  await settle();
  expect(dialogs.askForCamera).toHaveBeenCalledOnce();
});

function push<Schema extends DescMessage>(schema: Schema, fields: MessageInitShape<Schema>): void {
  const broadcastData = { function: schema.name, data: toBinary(schema, create(schema, fields)) };
  host.emit("portix_service_event", { broadcastName: "portix_service_broad_pushdata", broadcastData });
}

const called = (method: string) => host.calls.findIndex((call) => call.method === method);

test("a user without a member record stays in the room, but not in the media room", async () => {
  ownRecords = [{ rescode: 3630002 }];
  const room = openRoom();
  await settle();
  expect(mediaCalls()).toEqual(["joinRoom", "leaveRoom"]);
  expect(room.exit.isLeavingRoom).toBe(false);
});

test("joining retries after a lost connection", async () => {
  ownRecords.unshift(undefined);
  tickets.unshift({});
  openRoom();
  await settle();
  expect(mediaCalls()).toEqual(["joinRoom"]);
});

test("a ticket that has expired before the room opens is replaced", async () => {
  sonari.joinRoom = ({ token }: ValueMap) => (token === "ticket" ? 0 : 10002);
  const room = openRoom({ ticket: Promise.resolve("old") });
  await settle();
  expect([mediaCalls(), room.exit.isLeavingRoom]).toEqual([["joinRoom", "joinRoom"], false]);
});

test("a refused media ticket is not requested again and again, and the user is told why he is out", async () => {
  tickets = [];
  sonari.joinRoom = ({ token }: ValueMap) => (token ? 0 : 10001);
  openRoom();
  await settle();
  expect([mediaCalls(), KVToast.current?.text]).toEqual([["joinRoom", "joinRoom", "leaveRoom"], "join sonari failed"]);
});

test("a user who has not answered the permission question has joined, and the reports say so", async () => {
  hold("the permission");
  const { exit } = openRoom();
  await settle();
  exit.onMeetingEnd();
  await settle();
  const labels = host.calls.map(({ args }) => (args as ValueMap | null)?.label);
  expect(labels).toContain("0012");
});

test.each([
  ["a camera counts as open while the user is still asked about it", {}, "1"],
  ["a camera that stays off does not count as open", { closeCamera: true }, "0"],
])("in the report of the open room %s", async (_, wishes, isOpen) => {
  openRoom(wishes);
  await settle();
  const report = host.calls.find(({ args }) => (args as ValueMap | null)?.eid === "30101");
  expect(report?.args).toMatchObject({ label: "0001", property: { key3: isOpen, key4: "1" } });
});

test("a user who cannot join the media room leaves the meeting and is told so", async () => {
  sonari.joinRoom = 10_003;
  openRoom();
  await settle();
  expect(GlobalStatic.context.pages).toHaveLength(1);
  expect(KVToast.current?.text).toBe("join sonari failed");
});

test("a sign-in elsewhere ends the meeting first, then the session", async () => {
  openRoom();
  await settle();
  UserModel.userModelStore.currentRoomController?.onUserKickOff({ code: 100, description: "" });
  await expect.poll(() => signedIn.uid).toBe("0");
  expect(called("leaveChatRoom")).toBeLessThan(called("logoutWithParameters"));
  expect(KVToast.current?.text).toBe("Your account is logged in on other devices");
});

test("a guest's session ends with his meeting", async () => {
  signedIn.change({ isAnonymous: true });
  openRoom();
  GlobalStatic.context.popToRoot();
  await settle();
  expect(signedIn.uid).toBe("0");
  expect(called("leaveChatRoom")).toBeLessThan(called("anonymousLogout"));
});

test.each([
  ["to the seats without video", "7", 4, "Host assigned you to voice seat"],
  ["to the seats with video", "7", 0, "Host assigned you to video seat"],
  ["another member", "9", 4, undefined],
])("the host moves %s", async (_, member, Roletype, message) => {
  const { video } = openRoom().dataModel;
  video.setFullScreenId(member);
  push(VmtgMtgmgrUpdateRoletypeSchema, { meetingid: "5", member, Roletype });
  await settle();
  expect(video.fullScreenId).toBeUndefined();
  expect(dialogs.tellRoleChange.mock.calls).toEqual(message ? [[message]] : []);
});

test("a room ignores pushes after the user has left", async () => {
  const room = openRoom();
  await settle();
  GlobalStatic.context.popToRoot();
  push(VmtgMtgmgrMeetingLockSchema, { meetingid: "5", opertype: 0 });
  await settle();
  expect(room.dataModel.roomIsLock).toBe(false);
});
