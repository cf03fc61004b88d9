import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { signedIn } from "../core/signedIn";
import { KVLocaleManager } from "../core/texts/KVLocaleManager";
import { CommonDataModel } from "./core/state/CommonDataModel";
import { SpokenNews } from "./SpokenNews";

const names: Record<string, string> = { 8: "Ann", 9: "Ben", 10: "Cid", 11: "Dan", 12: "Ann" };
const whiteboard = 16;

let room: CommonDataModel;
let news: SpokenNews;

beforeEach(() => {
  vi.useFakeTimers();
  KVLocaleManager.localeManager.setLocale("en_US");
  signedIn.change({ uid: "7" });
  room = new CommonDataModel({ meetingId: "5", roomId: "6", nick: "Me" });
  for (const [uid, nick] of Object.entries(names)) room.members.setUserInfo(uid, { nick });
  news = new SpokenNews(room);
});

afterEach(() => {
  news.stop();
  vi.useRealTimers();
});

/** What is read out after the events, which come within one second. */
function readAfter(...events: (() => void)[]): string {
  const { count } = news;
  for (const event of events) event();
  vi.advanceTimersByTime(2000);
  return news.count > count ? news.text : "";
}

const comes =
  (...uids: string[]) =>
  () => {
    for (const uid of uids) room.addMember(uid);
  };
const leaves =
  (...uids: string[]) =>
  () => {
    for (const uid of uids) room.removeMember(uid);
  };
const isCalled = (uid: string, nick: string) => () => room.members.setUserInfo(uid, { nick });
const asks = (uid: string) => () => room.requests.setUserApplyStatus(uid, false, "microphone");
const shares =
  (uid: string, on = true) =>
  () =>
    room.updateShareStatus(whiteboard, uid, on);
const mutes = (isMicOff: boolean) => () => room.userHardwareState.change({ isMicOff });
const mayStillBeAsked = (isCameraAlertShowing: boolean) => () => room.change({ isCameraAlertShowing });
const becomesHost = () => room.markHostDidChange("7");
const joins =
  (...uids: string[]) =>
  () =>
    room.setPresent(["7", ...uids], true);

test("tells who comes, leaves and shares, but not who is already here", () => {
  const road: [string, (() => void)[]][] = [
    ["Ann is sharing", [joins("8", "14"), shares("8")]],
    // Names come after the list of members.
    ["", [isCalled("14", "Fay")]],
    ["Fay left", [leaves("14")]],
    ["Ann stopped sharing", [shares("8", false)]],
    ["Ben and Cid joined", [comes("9"), comes("10")]],
    ["", [leaves("9"), comes("9")]],
    ["", [comes("11"), leaves("11")]],
    ["Cid left. Ben is sharing", [leaves("10"), shares("9")]],
    ["Ben left", [leaves("9"), shares("9", false)]],
    ["Ann joined", [comes("12")]],
    // Somebody else of the same name.
    ["Ann left", [leaves("12")]],
    ["Ann left", [leaves("8")]],
    ["User13 joined", [comes("13")]],
    ["User13 is now called Eve", [isCalled("13", "Eve")]],
    ["", [isCalled("13", "Eva")]],
    // The list after a broken connection.
    ["5 people joined", [joins("8", "9", "10", "11", "12", "13")]],
  ];
  expect(road.map(([, events]) => readAfter(...events))).toEqual(road.map(([text]) => text));
});

test("tells only the host who applies, also those who did so before he was host", () => {
  expect(readAfter(joins("8", "9"), asks("8"))).toBe("");
  expect(readAfter(becomesHost)).toBe("Ann applied for microphone or camera");
  expect(readAfter(asks("9"))).toBe("Ben applied for microphone or camera");
});

test("tells the user when he mutes himself, but not what a toast has told", () => {
  expect(readAfter(joins(), mayStillBeAsked(true))).toBe("");
  expect(readAfter(mutes(false), mayStillBeAsked(false))).toBe("");
  expect(readAfter(mutes(true))).toBe("You are muted");
  expect(readAfter(mutes(false))).toBe("You can be heard");
  expect(readAfter(() => room.self.change({ authority: 0 }), mutes(true))).toBe("");
});
