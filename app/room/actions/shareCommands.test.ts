import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { MemberStatusFlag } from "../../../protocol/generated/global_pb";
import { KVToast } from "../../core/KVToast";
import { NetUtil } from "../../core/phone/NetUtil";
import { signedIn } from "../../core/signedIn";
import { KVLocaleManager } from "../../core/texts/KVLocaleManager";
import { connectHost } from "../../platform/channels/channels";
import { recordingHost } from "../../platform/channels/recordingHost";
import type { RoomController } from "../core/RoomController";
import { CommonDataModel } from "../core/state/CommonDataModel";
import { type KVAbsActionCmd, KVActionInvoker } from "./KVActionInvoker";
import { closeWhiteBoard, onScreenModeTap, onWhiteBoardModeTap } from "./shareCommands";

const { MFShareScreen: screen, MFWhiteboard: whiteboard } = MemberStatusFlag;

let dataModel: CommonDataModel;
const sharing = { own: undefined, chooseScreen: vi.fn(), begin: vi.fn(), stop: vi.fn() };

beforeEach(() => {
  vi.clearAllMocks();
  KVLocaleManager.localeManager.setLocale("en_US");
  KVToast.loadingDismiss();
  signedIn.change({ uid: "7" });
  connectHost(recordingHost({ portixtallyo: { reportTimesEvent: null, reportMetrics: null } }));
  dataModel = new CommonDataModel({ meetingId: "5", roomId: "6" });
  vi.stubGlobal("navigator", { mediaDevices: { getDisplayMedia: () => {} } });
});

afterEach(() => {
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

async function tap(cmd: KVAbsActionCmd): Promise<string | undefined> {
  KVActionInvoker.invokeCmd(cmd, { dataModel, sharing, exit: { isLeavingRoom: false } } as unknown as RoomController);
  await new Promise((resolve) => setTimeout(resolve));
  return KVToast.current?.text;
}

test.each([
  ["another member shares", onScreenModeTap, () => dataModel.updateShareStatus(screen, "8", true), /speaker mode/],
  ["he has no right", onScreenModeTap, () => dataModel.self.banAuthority(screen), /No permission to share screen/],
  ["his browser cannot", onScreenModeTap, () => vi.stubGlobal("navigator", {}), /cannot share the screen/],
  ["another member shares", onWhiteBoardModeTap, () => dataModel.updateShareStatus(screen, "8", true), /speaker mode/],
  ["he has no network", onScreenModeTap, () => vi.spyOn(NetUtil, "hasNetwork").mockReturnValue(false), /unavailable/],
  ["he has no right", onWhiteBoardModeTap, () => dataModel.self.banAuthority(whiteboard), /Permission denied/],
  [
    "he has no network",
    onWhiteBoardModeTap,
    () => vi.spyOn(NetUtil, "hasNetwork").mockReturnValue(false),
    /unavailable/,
  ],
])("a user who cannot share because %s is told so, and no request is sent", async (_, cmd, given, text) => {
  given();
  expect(await tap(cmd)).toMatch(text);
  expect(sharing.chooseScreen).not.toHaveBeenCalled();
  expect(sharing.begin).not.toHaveBeenCalled();
});

test("a user who chooses no screen shares nothing, and sees no message", async () => {
  sharing.chooseScreen.mockResolvedValue(false);
  expect(await tap(onScreenModeTap)).toBeUndefined();
  expect(sharing.begin).not.toHaveBeenCalled();
});

test.each([
  [{ rescode: 0 }, undefined],
  [{ rescode: 3630002 }, "Permission denied"],
  [{ rescode: 3600099 }, "3600099"],
  [undefined, "Network is unavailable"],
])("the service answers %j to the whiteboard", async (answer, text) => {
  sharing.begin.mockResolvedValue(answer);
  expect(await tap(onWhiteBoardModeTap)).toBe(text);
});

test.each([
  ["a screen", onScreenModeTap],
  ["the whiteboard", onWhiteBoardModeTap],
])("a user who shares %s just after another member is told why he cannot", async (_, cmd) => {
  sharing.chooseScreen.mockResolvedValue(true);
  sharing.begin.mockImplementation(async () => {
    dataModel.updateShareStatus(screen, "8", true);
    return { rescode: 3630002, description: "Permission denied" };
  });
  expect(await tap(cmd)).toMatch(/speaker mode/);
});

test("only the member who opened the whiteboard can close it", async () => {
  dataModel.updateShareStatus(whiteboard, "8", true);
  expect(await tap(closeWhiteBoard)).toBe("Cannot close whiteboard");
  expect(sharing.stop).not.toHaveBeenCalled();
  dataModel.updateShareStatus(whiteboard, "7", true);
  await tap(closeWhiteBoard);
  expect(sharing.stop).toHaveBeenCalledOnce();
});
