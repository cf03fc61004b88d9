import { beforeEach, expect, test, vi } from "vitest";
import { KVToast } from "../../core/KVToast";
import { PageStack } from "../../core/navigation/PageStack";
import { LocalStorage } from "../../core/preferences/LocalStorage";
import { signedIn } from "../../core/signedIn";
import { KVLocaleManager } from "../../core/texts/KVLocaleManager";
import { cameraRefusedKey, configSelfState } from "./configSelfState";
import type { RoomDialogs } from "./RoomDialogs";
import { CommonDataModel } from "./state/CommonDataModel";

type Answers = Parameters<RoomDialogs["askForCamera"]>[0];

const allowed = { startStatus: 3, authority: 3, roleType: 0, wishes: {}, permissions: {}, asks: true };

beforeEach(() => {
  KVLocaleManager.localeManager.setLocale("en_US");
  signedIn.change({ uid: "7" });
});

async function enter(changes: Partial<typeof allowed>, hasLeft = () => false) {
  const { startStatus, authority, roleType, wishes, permissions, asks } = { ...allowed, ...changes };
  const dataModel = new CommonDataModel({ meetingId: "5", roomId: "6" });
  dataModel.self.change({ authority, roleType });
  dataModel.userHardwareState.change({ micPermission: true, cameraPermission: true, ...permissions });
  await LocalStorage.setBool("HumanAuthAlertDialog", asks);
  const stack = new PageStack();
  const askForCamera = vi.fn((_: Answers) => stack.push({ draw: () => "the question" }));
  const sent: string[] = [];
  /** Like the real one: ignores the camera until the question is answered. */
  const publish = () => {
    const { isMicOff, isCameraOff } = dataModel.userHardwareState;
    const camera = dataModel.isCameraAlertShowing ? "" : isCameraOff ? "" : " camera";
    sent.push(`${isMicOff ? "" : "microphone"}${camera}`.trim());
  };
  const dialogs = { askForCamera };
  await configSelfState({ dataModel, wishes, startStatus, dialogs, hasLeft, isAskedToLeave: () => false, publish });
  const answer = (name: keyof Answers) => {
    stack.top?.remove();
    askForCamera.mock.lastCall?.[0][name]();
  };
  return { dataModel, answer, sent, isAsked: () => stack.top !== undefined };
}

test.each([
  ["all allowed", {}, "microphone camera"],
  ["the user wants to join muted", { wishes: { closeMic: true } }, "camera"],
  ["the user wants to join without video", { wishes: { closeCamera: true } }, "microphone"],
  ["the phone forbids the microphone", { permissions: { micPermission: false } }, "camera"],
  ["the phone forbids the camera", { permissions: { cameraPermission: false } }, "microphone"],
  ["the meeting starts with microphones off", { startStatus: 2 }, "camera"],
  ["no right to the camera", { authority: 1 }, "microphone"],
  ["a seat without video", { roleType: 4 }, ""],
])("%s", async (_, changes, sent) => {
  const entered = await enter({ asks: false, ...changes });
  expect(entered.isAsked()).toBe(false);
  expect(entered.sent.at(-1)).toBe(sent);
});

test.each([
  ["onConfirm", "microphone camera"],
  ["onCancel", "microphone"],
] as const)("the camera is not sent before the user agrees: %s", async (name, last) => {
  const { answer, sent } = await enter({});
  answer(name);
  expect(sent).toEqual(["microphone", last]);
});

test("a user who refused for all meetings is not asked, and his camera stays off", async () => {
  await LocalStorage.setBool(cameraRefusedKey, true);
  const { isAsked, sent } = await enter({ asks: false });
  expect([isAsked(), sent.at(-1)]).toEqual([false, "microphone"]);
  await LocalStorage.remove(cameraRefusedKey);
});

test.each([
  ["when the host forbids the camera", (room: CommonDataModel) => room.self.change({ authority: 1 }), "microphone"],
  [
    "when the user has switched it on because the host asked",
    (room: CommonDataModel) => room.userHardwareState.change({ isCameraOff: false }),
    "microphone camera",
  ],
])("the question closes %s", async (_, change, last) => {
  const { dataModel, isAsked, sent } = await enter({});
  expect(isAsked()).toBe(true);
  change(dataModel);
  expect([isAsked(), sent.at(-1)]).toEqual([false, last]);
});

test.each([
  ["a user who can be heard", {}, false, "Microphone on"],
  ["a user who is muted", { closeMic: true }, false, "Microphone Off"],
  ["a user who has left meanwhile", {}, true, undefined],
])("what %s is told about his microphone", async (_, wishes, leaves, toast) => {
  vi.useFakeTimers({ toFake: ["setTimeout"] });
  let hasLeft = false;
  const { dataModel } = await enter({ asks: false, wishes }, () => hasLeft);
  vi.runAllTimers();
  expect(KVToast.current).toBeUndefined();
  dataModel.change({ hasJoinedMedia: true });
  hasLeft = leaves;
  vi.advanceTimersByTime(1000);
  expect(KVToast.current?.text).toBe(toast);
  KVToast.loadingDismiss();
  vi.useRealTimers();
});

test("a user who has left is not asked", async () => {
  expect((await enter({}, () => true)).isAsked()).toBe(false);
});
