import { create, toBinary } from "@bufbuild/protobuf";
import { beforeEach, expect, test, vi } from "vitest";
import { GetBaseUserInfoResSchema } from "../../protocol/generated/usergroup_pb";
import type { ValueMap } from "../../protocol/values";
import { PortixAcctra } from "../bridges/PortixAcctra";
import { KVToast } from "../core/KVToast";
import { setDoors } from "../core/navigation/doors";
import { LocalStorage } from "../core/preferences/LocalStorage";
import { KVLocaleManager } from "../core/texts/KVLocaleManager";
import { connectHost } from "../platform/channels/channels";
import { type RecordingHost, recordingHost } from "../platform/channels/recordingHost";
import { KVPermissionModel } from "./KVPermissionModel";
import { keptGuest, keptLink } from "./keptLink";
import { UserModel } from "./UserModel";

const done = { success: true, code: 0 };
const profile = { nick: "Anna", email: "anna@example.org", mobile: "13800000001", comId: "3", permissionFlag: 1 };
const personOf = (uid: string) => ({ uid, nickName: `User ${uid}`, headerUrl: "a.png" });

let host: RecordingHost;
let session: UserModel;
let heard: boolean[];

/** The app's calls to the account and chat SDKs, in order, each with its uid. */
const asked = () =>
  host.calls
    .filter(({ channel, method }) => /acctra|chatto/.test(channel) && method !== "init")
    .map(({ method, args }) => [method, (args as ValueMap).uid ?? []].flat().join(" "));

function answering(acctra: Record<string, unknown> = {}, chatto: Record<string, unknown> = {}): void {
  const uinfo = toBinary(GetBaseUserInfoResSchema, create(GetBaseUserInfoResSchema, { uinfo: profile }));
  host = recordingHost({
    portix_acctra: {
      initAcctraWithParameters: {},
      logoutWithParameters: null,
      anonymousLogin: done,
      anonymousLogout: null,
      ...acctra,
    },
    portix_chatto: { init: done, open: done, close: done, ...chatto },
    portix_service: { sendRequestWithParameters: { mResCode: 0, mResponseData: uinfo } },
    portixtallyo: { updateUid: null, reportTimesEvent: null, reportMetrics: null },
    portixlogger: { info: null, error: null, debug: null },
  });
  connectHost(host);
}

beforeEach(async () => {
  KVLocaleManager.localeManager.setLocale("en_US");
  answering();
  new UserModel().logout();
  await host.settle();
  host.calls.length = 0;
  session = new UserModel();
  heard = [];
  session.addChangeLoginCallback((isLogin) => heard.push(isLogin));
});

test("a sign-in takes effect at once, and listeners are called when the chat is open", async () => {
  let openChat = (_: object) => {};
  answering({}, { open: () => new Promise((resolve) => (openChat = resolve)) });
  const signingIn = session.loginSuccess(personOf("7"));
  expect(session).toMatchObject({ uid: "7", isLogined: true, isAnonymous: false });
  expect(session.userInfo).toMatchObject({ nick: "User 7", headUrl: "a.png" });
  await host.settle();
  expect(heard).toEqual([]);
  openChat(done);
  await signingIn;
  expect(heard).toEqual([true]);
  expect(await LocalStorage.getInt("kLastLoginedUidKey")).toBe(7);
  await expect.poll(() => session.userInfo.nick).toBe("Anna");
  expect(session.userInfo).toMatchObject({ mobile: "13800000001", comId: "3" });
});

test("a sign-in succeeds even if the chat fails", async () => {
  answering({}, { open: new Error("out of order") });
  await session.loginSuccess(personOf("7"));
  expect(heard).toEqual([true]);
});

test("a sign-out deletes all data of the user", async () => {
  await session.loginSuccess(personOf("7"));
  await host.settle();
  session.logout();
  expect(session).toMatchObject({ uid: "0", isLogined: false });
  expect(session.userInfo).toMatchObject({ headUrl: "", nick: "", name: "", email: "", mobile: "", comId: "0" });
  expect(KVPermissionModel.permissionStore.isOpenLive).toBe(false);
  expect(await LocalStorage.get("KVUserInfoNickKey7")).toBe("");

  await session.loginSuccess(personOf("8"));
  await host.settle();
  expect(heard).toEqual([true, false, true]);
  expect(asked()).toEqual(["open 7", "logoutWithParameters", "close", "open 8"]);
  expect(await LocalStorage.getInt("kLastLoginedUidKey")).toBe(8);
});

test("listeners hear of no sign-in if the user signs out while the chat is still opening", async () => {
  const signingIn = session.loginSuccess(personOf("7"));
  session.logout();
  await signingIn;
  expect(heard).toEqual([false]);
});

test("a guest need not wait for the chat, but listeners do", async () => {
  let openChat = (_: object) => {};
  answering({}, { open: () => new Promise((resolve) => (openChat = resolve)) });
  expect(await session.anonymousLogin("5", "token")).toBe(true);
  expect([session.uid, heard]).toEqual(["5", []]);
  openChat(done);
  await expect.poll(() => heard).toEqual([true]);
});

test("a start without a stored user signs nobody in", async () => {
  await session.internalInit();
  expect(heard).toEqual([false]);
  expect(asked()).toEqual([]);
});

test.each([
  ["signs the stored user in again", { code: 0, ...personOf("9"), uid: 9 }, "9", true, undefined],
  ["shows the entry page if that is refused", { code: 4, error: "expired" }, "0", false, "Auto login failed"],
])("a start %s", async (_, autoLoginWithParameters, uid, isLogined, toast) => {
  answering({ autoLoginWithParameters });
  KVToast.loadingDismiss();
  await LocalStorage.setInt("kLastLoginedUidKey", 7);
  await session.internalInit();
  expect(session.uid).toBe(uid);
  expect(heard).toEqual([isLogined]);
  expect(KVToast.current?.text).toBe(toast);
  expect(await LocalStorage.getInt("kLastLoginedUidKey")).toBe(Number(uid));
});

test("a returning user sees his name before the service has answered", async () => {
  answering({ autoLoginWithParameters: () => new Promise(() => {}) });
  await LocalStorage.setInt("kLastLoginedUidKey", 7);
  await LocalStorage.set("KVUserInfoNickKey7", "Annie");
  void session.internalInit();
  await expect.poll(() => session.userInfo.nick).toBe("Annie");
});

test("a user who signs out during the automatic sign-in stays signed out", async () => {
  let answer = (_: object) => {};
  answering({ autoLoginWithParameters: () => new Promise((resolve) => (answer = resolve)) });
  await LocalStorage.setInt("kLastLoginedUidKey", 7);
  const starting = session.internalInit();
  await host.settle();
  session.logout();
  answer({ code: 0, uid: 7 });
  await starting;
  expect(session.uid).toBe("0");
  await host.settle();
  expect(asked()).toEqual(["autoLoginWithParameters", "logoutWithParameters", "close", "logoutWithParameters"]);
});

test("a user whom the service signs out sees the reason, and leaves an open room first", async () => {
  answering({ autoLoginWithParameters: new Error("no answer") });
  await PortixAcctra.initAcctra({ appId: "1", platforms: [] });
  await session.internalInit();
  await session.loginSuccess(personOf("7"));
  const onUserKickOff = vi.fn();
  session.currentRoomController = { onUserKickOff };
  const putOut = async (code: number, description = "") => {
    host.emit("portix_acctra.event", { broadcastName: "kickOff", broadcastData: { code, description } });
    await host.settle();
  };
  await putOut(100);
  expect(onUserKickOff).toHaveBeenCalledExactlyOnceWith({ code: 100, description: "" });
  expect(session.isLogined).toBe(true);

  session.currentRoomController = undefined;
  await putOut(100);
  expect(session.isLogined).toBe(false);
  expect(KVToast.current?.text).toBe("Your account is logged in on other devices");
  await putOut(7, "Closed for today");
  expect(KVToast.current?.text).toBe("Closed for today");
});

test("a guest's expiring token is renewed, and his chat stays open", async () => {
  // The answer to the second sign-in gets lost.
  answering({ anonymousLogin: ({ token }: ValueMap) => (token === "old" ? done : { success: false, code: -1 }) });
  const asking = vi.fn(async () => new Response('{"rescode":0,"token":"new"}'));
  vi.stubGlobal("fetch", asking);
  await PortixAcctra.initAcctra({ appId: "1", platforms: [] });
  await session.internalInit();
  expect(await session.anonymousLogin("5", "old")).toBe(true);
  expect(session).toMatchObject({ uid: "5", isAnonymous: true });
  host.emit("portix_acctra.event", { broadcastName: "refreshToken", broadcastData: {} });
  await expect.poll(() => session.opt).toBe("new");
  expect(keptGuest.text).toBe("5 new");
  expect(asking).toHaveBeenCalledExactlyOnceWith(
    "/update-uid-token",
    expect.objectContaining({ headers: { authorization: "old" } }),
  );
  expect(heard).toEqual([false, true]);
  expect(asked().filter((call) => call.startsWith("open"))).toEqual(["open 5"]);
  // A restart never resumes a guest's session.
  expect(await LocalStorage.getInt("kLastLoginedUidKey")).toBe(0);
  session.anonymousLogout();
  expect(session.isLogined).toBe(false);
  vi.unstubAllGlobals();
});

test("a guest is still one after a reload if somebody has signed in in another tab, who gets this one later", async () => {
  answering({ autoLoginWithParameters: { code: 0, ...personOf("7"), uid: 7 } });
  await LocalStorage.setInt("kLastLoginedUidKey", 7);
  keptLink.keep("https://example.org/?meetingid=1", true);
  await session.internalInit();
  expect([session.uid, heard]).toEqual(["0", [false]]);
  await session.anonymousLogin("5", "token");
  session.anonymousLogout();
  await expect.poll(() => session.uid).toBe("7");
  expect(await LocalStorage.getInt("kLastLoginedUidKey")).toBe(7);
});

test("a sign-in follows the stored link unless the caller does that himself, and a sign-out deletes it", async () => {
  const followed: string[] = [];
  setDoors({
    joinByLink:
      async () =>
      ({ link }) =>
        void followed.push(link),
  });
  keptLink.meetingUrl = "https://example.org/?meetingid=1";
  await session.loginSuccess(personOf("7"), { needDoJumpRoom: false });
  expect(followed).toEqual([]);
  await session.loginSuccess(personOf("7"));
  await expect.poll(() => followed).toEqual(["https://example.org/?meetingid=1"]);
  session.logout();
  expect(keptLink.meetingUrl).toBe("");
});
