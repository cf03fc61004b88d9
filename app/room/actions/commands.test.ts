import { afterEach, expect, test, vi } from "vitest";
import type { ValueMap } from "../../../protocol/values";
import { CommonAlert } from "../../core/CommonAlert";
import { KVToast } from "../../core/KVToast";
import { setDoors } from "../../core/navigation/doors";
import { PageStack } from "../../core/navigation/PageStack";
import { KVPermissionUtil } from "../../core/phone/KVPermissionUtil";
import { NetUtil } from "../../core/phone/NetUtil";
import { RoomLoader } from "../core/exchange/RoomLoader";
import { openTestRoom } from "../core/exchange/testRoom";
import { RoomController } from "../core/RoomController";
import { banMediaAthority } from "./hostCommands";
import { type KVAbsActionCmd, KVActionInvoker } from "./KVActionInvoker";
import {
  KVActionCmdAssignHost,
  KVActionCmdGrantRequest,
  KVActionCmdHostOpenMic,
  KVActionCmdTakeDevice,
} from "./memberCommands";
import { KVActionCmdSelfTapCameraBtn, KVActionCmdTapMicBtn } from "./ownDeviceCommands";
import { showInviteMember } from "./showInviteMember";

const [microphone, camera] = [1, 2];

/** The user "7" in a room, with these rights. His phone allows the app to use both devices. */
async function enter(MemberFAuthority: number, roleType = 0) {
  const meeting = openTestRoom({ members: { 7: { MemberFAuthority, roleType } } });
  await meeting.settle();
  const { room: dataModel, server } = meeting;
  Object.assign(server, { ApplyMemberFAuthority: () => ({}), UpdateMeetingHost: () => ({}) });
  dataModel.userHardwareState.change({
    isMicOff: true,
    isCameraOff: true,
    micPermission: true,
    cameraPermission: true,
  });
  const room = {
    dataModel,
    loader: new RoomLoader(dataModel),
    context: new PageStack(),
    exit: { isLeavingRoom: false },
    onRequestAgreed: RoomController.prototype.onRequestAgreed,
  } as unknown as RoomController;
  const tap = (cmd: KVAbsActionCmd) => KVActionInvoker.invokeCmd(cmd, room);
  const asked = () =>
    meeting.calls.filter(({ args }) => (args as ValueMap).mFunctionName === "vmtgMtgmgrApplyMemberFAuthority").length;
  return { ...meeting, ...dataModel, dataModel, self: dataModel.self, tap, asked, hears: () => KVToast.current?.text };
}

afterEach(() => {
  setDoors({});
  vi.restoreAllMocks();
});

test.each([
  ["microphone", KVActionCmdTapMicBtn, "isMicOff"],
  ["camera", KVActionCmdSelfTapCameraBtn, "isCameraOff"],
] as const)("the %s is switched on by a tap, and off even without permission or network", async (_, cmd, isOff) => {
  const { tap, userHardwareState: devices } = await enter(microphone | camera);
  tap(cmd);
  expect(devices[isOff]).toBe(false);
  vi.spyOn(NetUtil, "hasNetwork").mockReturnValue(false);
  devices.change({ micPermission: false, cameraPermission: false });
  tap(cmd);
  expect(devices[isOff]).toBe(true);
});

test.each([
  ["microphone", KVActionCmdTapMicBtn, "isRequestingMic"],
  ["camera", KVActionCmdSelfTapCameraBtn, "isRequestingCamera"],
] as const)(
  "without the right to the %s, the user can ask the host for it and stop asking",
  async (_, cmd, isRequesting) => {
    const { dataModel, self, tap, settle, hears, server } = await enter(0);
    dataModel.addMember("8");
    dataModel.markHostDidChange("8");
    tap(cmd);
    expect(self[isRequesting]).toBe(true);
    await settle();
    expect(hears()).toBe("Application,please wait for approval");
    tap(cmd);
    expect(self[isRequesting]).toBe(false);
    await settle();
    expect(hears()).toBe("You have rejected application.");

    server.ApplyMemberFAuthority = () => undefined;
    tap(cmd);
    await settle();
    expect(self[isRequesting]).toBe(false);
    expect(hears()).toBe("Network is unavailable");
  },
);

test("a host without the right is told that too many are on, and sends no request", async () => {
  const { tap, settle, asked } = await enter(0, 1);
  const memberList = vi.fn();
  setDoors({ memberList: async () => memberList });
  const alert = vi.spyOn(CommonAlert, "showAlert");
  tap(KVActionCmdSelfTapCameraBtn);
  await settle();
  expect(alert.mock.lastCall?.[0].content).toMatch(/Enabled camera has reached upper limits/);
  alert.mock.lastCall?.[0].confirm?.();
  await settle();
  expect(memberList).toHaveBeenCalledOnce();
  expect(asked()).toBe(0);
});

test("a user who shares cannot switch his camera", async () => {
  const { tap, share, userHardwareState: devices, hears } = await enter(microphone | camera);
  share.updateShareStatus(4, "7", true);
  tap(KVActionCmdSelfTapCameraBtn);
  expect(devices.isCameraOff).toBe(true);
  expect(hears()).toBe("This function is not available in speaker mode");
});

test.each([
  ["refuses", false, "Grant microphone permission in system settings"],
  ["agrees", true, "Microphone off by host"],
])("a user who is muted during the permission question, and %s, asks for nothing", async (_, answer, text) => {
  const { self, tap, userHardwareState: devices, settle, asked, hears } = await enter(microphone);
  devices.change({ micPermission: false });
  vi.spyOn(KVPermissionUtil, "checkPermission").mockImplementation(async () => {
    self.change({ authority: 0 });
    return answer;
  });
  tap(KVActionCmdTapMicBtn);
  await settle();
  expect(devices.isMicOff).toBe(true);
  expect(hears()).toBe(text);
  expect(asked()).toBe(0);
});

test("further taps during the permission question are ignored", async () => {
  for (const [rights, asks] of [
    [microphone, 0],
    [0, 1],
  ] as const) {
    const { tap, userHardwareState: devices, settle, asked } = await enter(rights);
    devices.change({ micPermission: false });
    vi.spyOn(KVPermissionUtil, "checkPermission").mockResolvedValue(true);
    for (let taps = 0; taps < 2; taps += 1) tap(KVActionCmdTapMicBtn);
    await settle();
    expect([devices.isMicOff, asked()]).toEqual([rights === 0, asks]);
  }
});

test("passing on the role of host succeeds only if the servers confirm it", async () => {
  const { tap, settle, hears, server } = await enter(microphone | camera, 1);
  const onResult = vi.fn();
  tap(KVActionCmdAssignHost("8", onResult));
  await settle();
  expect([onResult.mock.lastCall, hears()]).toEqual([[true], "Operation succeeded"]);
  server.UpdateMeetingHost = () => ({ rescode: 3630002 });
  tap(KVActionCmdAssignHost("9", onResult));
  await settle();
  expect([onResult.mock.lastCall, hears()]).toEqual([[false], "Permission denied"]);
});

test("on a slow connection, changes for everybody keep earlier ones, and a refused one has no effect", async () => {
  const { tap, settle, hears, server, rights } = await enter(255, 1);
  const orders: number[] = [];
  const rescodes = [0, 0, 3630002];
  server.UpdateAllMemberMedia = ({ MemberFAuthority }: { MemberFAuthority: number }) => {
    orders.push(MemberFAuthority);
    return { rescode: rescodes[orders.length - 1] };
  };
  tap(banMediaAthority("microphone", true));
  tap(banMediaAthority("camera", true));
  tap(banMediaAthority("camera", false));
  await settle();
  expect([orders, rights.allFAuthority, hears()]).toEqual([[2, 0, 2], 0, "Permission denied"]);
});

test("taking away the camera does not undo a microphone right that is just being given", async () => {
  const { tap, settle, server, members } = await enter(255, 1);
  const words: number[] = [];
  server.InviteMeetingMemberMedia = () => ({});
  server.UpdateMeetingMemberMedia = ({ MemberFAuthority }: { MemberFAuthority: number }) => {
    words.push(MemberFAuthority);
    return {};
  };
  const ann = members.add("8");
  ann.change({ authority: camera });
  tap(KVActionCmdHostOpenMic(ann));
  tap(KVActionCmdTakeDevice(ann, "camera"));
  await settle();
  expect(words).toEqual([microphone]);
});

test("a request that cannot be granted stays in the list, and the host is told why", async () => {
  const { tap, settle, hears, server, members, requests } = await enter(255, 1);
  server.HostHandlerFAuthority = () => ({ rescode: 3640013 });
  const ann = members.add("8");
  requests.setUserApplyStatus("8", false, "camera");
  tap(KVActionCmdGrantRequest(ann, "camera"));
  await settle();
  expect([requests.requestingList, hears()]).toEqual([
    [ann],
    expect.stringMatching(/^Enabled participant has reached/),
  ]);
  server.HostHandlerFAuthority = () => ({});
  tap(KVActionCmdGrantRequest(ann, "camera"));
  await settle();
  expect([requests.requestingList, ann.hasVideoAuth]).toEqual([[], true]);
});

test("an invitation opens only when the meeting's details are known", async () => {
  const { tap, settle, hears, server } = await enter(microphone | camera);
  const inviteSheet = vi.fn();
  setDoors({ inviteSheet: async () => inviteSheet });
  server.QueryMeeting = () => undefined;
  tap(showInviteMember);
  await settle();
  expect(hears()).toBe("Please try again");
  expect(inviteSheet).not.toHaveBeenCalled();

  server.QueryMeeting = () => ({ meetingStatus: { title: "Today" } });
  tap(showInviteMember);
  await settle();
  const meetingData = expect.objectContaining({ title: "Today" });
  const facts = { meetingData, meetingUrl: "https://site.example/m?pwd=ab" };
  expect(inviteSheet).toHaveBeenCalledExactlyOnceWith(facts, expect.any(PageStack));
});
