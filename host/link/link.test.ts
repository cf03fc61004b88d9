import { beforeEach, expect, test, vi } from "vitest";
import { connectedChannels, FakeService } from "./fakeService";
import { keptAccount } from "./keptAccount";

let service: FakeService;

beforeEach(() => {
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  service = new FakeService();
  vi.stubGlobal("WebSocket", service.WebSocket);
});

/** Advances time in small steps, so that storage can work in between. */
async function wait(milliseconds: number): Promise<void> {
  for (let passed = 0; passed < milliseconds; passed += 50) {
    await vi.advanceTimersByTimeAsync(50);
    await new Promise((resolve) => setImmediate(resolve));
  }
}

async function guestInMeeting() {
  const app = connectedChannels();
  void app.call("accounts", "anonymousLogin", { uid: 7, token: "secret" });
  void app.call("chat", "open", { uid: 7 });
  void app.call("chat", "joinChatRoom", { chatRoomId: 5, extra: { JoinPasswd: "1" } });
  void app.call("requests", "subscribeBroadcastWithParameters", { mUserGrps: [{ mGrpType: 1, mGrpId: 5 }] });
  await wait(500);
  app.events.length = 0;
  return app;
}

test("the first calls wait until the connection is set up, and are sent in order", async () => {
  const { call } = connectedChannels();
  void call("chat", "init");
  void call("accounts", "getSmsWithParameters");
  await wait(500);
  expect(service.received).toEqual(["hello", "init", "getSmsWithParameters"]);
});

test("a member who lost the connection rejoins before anything else is sent", async () => {
  const { call, events } = await guestInMeeting();
  service.send(41, { broadcastName: "chat", methodName: "afterReceivingMessage", broadcastData: {} });
  service.cut();
  service.received = [];
  const waiting = call("chat", "sendMessage", { uuid: "x" });
  await wait(2_000);
  service.online = true;
  service.answers.resume = () => {
    setTimeout(() => service.send(42, { broadcastName: "missed" }), 1);
    return { success: true, code: 0, media: true };
  };
  await wait(5_000);
  expect(await waiting).toMatchObject({ success: true });
  expect(service.received.slice(0, 6)).toEqual(["hello", "anonymousLogin", "open", "resume", "ping", "sendMessage"]);
  expect(service.lastArgs.resume).toEqual({
    chatRoomId: 5,
    extra: { JoinPasswd: "1" },
    groups: [{ mGrpType: 1, mGrpId: 5 }],
    epoch: "first",
    after: 41,
  });
  const state = (fromState: number, toState: number) => [
    "portix_chatto_event",
    expect.objectContaining({ broadcastData: { fromState, toState } }),
  ];
  expect(events.slice(1)).toEqual([state(2, 1), ["portix_chatto_event", { broadcastName: "missed" }], state(1, 2)]);

  // After a restart the service numbers its events from the start.
  service.answers.hello = { epoch: "second" };
  service.cut();
  service.online = true;
  service.answers.resume = { success: true, code: 0 };
  await wait(1_000);
  expect(service.lastArgs.resume).toMatchObject({ epoch: "second", after: 0 });
});

test("a member who loses the connection while subscribing to a meeting's pushes misses none", async () => {
  const { call } = await guestInMeeting();
  service.silent = true;
  const mUserGrps = [{ mGrpType: 1, mGrpId: 6 }];
  void call("requests", "subscribeBroadcastWithParameters", { mUserGrps });
  await wait(50);
  service.cut();
  Object.assign(service, { silent: false, online: true });
  await wait(1_000);
  expect(service.lastArgs.resume).toMatchObject({ groups: expect.arrayContaining(mUserGrps) });
});

test("a member who may not rejoin the meeting is told once, and does not try again", async () => {
  const { events } = await guestInMeeting();
  service.answers.resume = { success: false, code: 3630012 };
  for (const _ of [1, 2]) {
    service.cut();
    service.online = true;
    await wait(1_000);
  }
  expect(service.received.filter((method) => method === "resume")).toHaveLength(1);
  const offline = events.filter(([, event]) => (event as { methodName: string }).methodName.endsWith("Offline"));
  expect(offline).toHaveLength(1);
});

test("a call fails when its connection breaks, and is not sent again", async () => {
  const { call } = await guestInMeeting();
  service.silent = true;
  const answer = call("requests", "sendRequestWithParameters");
  await wait(50);
  service.cut();
  expect(await answer).toMatchObject({ sdkResCode: -1, srvResCode: -1, error: expect.any(String) });
  service.silent = false;
  service.online = true;
  await wait(1_000);
  expect(service.received.filter((method) => method === "sendRequestWithParameters")).toHaveLength(1);
});

test.each([
  ["the service cannot be reached", () => service.cut(), 15_000],
  ["the service stops answering", () => Object.assign(service, { silent: true }), 15_000],
])("a call fails in its channel's format when %s", async (_, breakIt, patience) => {
  const { call } = await guestInMeeting();
  breakIt();
  const answer = call("accounts", "verifySmsCode");
  await wait(patience);
  expect(await answer).toEqual({ success: false, code: -1, message: expect.any(String) });
});

test("in a meeting, a connection without answers to pings is replaced within ten seconds", async () => {
  await guestInMeeting();
  service.silent = true;
  await wait(9_000);
  service.silent = false;
  await wait(2_000);
  expect(service.received.filter((method) => method === "hello")).toHaveLength(2);
});

test("outside a meeting a ping may wait behind a large answer", async () => {
  const { call } = connectedChannels();
  void call("chat", "init");
  await wait(1_000);
  service.delay = 10_000;
  await wait(50_000);
  expect(service.received.filter((method) => method === "hello")).toHaveLength(1);
  expect(service.received.at(-1)).toBe("ping");
});

test("the secret of a sign-in stays in the host and signs in again, also on the next page", async () => {
  const { call } = connectedChannels();
  service.answers.accountLogin = { success: true, code: 0, data: { uid: 7, nickName: "Ann" }, signin: "secret" };
  const answer = call("accounts", "accountLogin", { account: "a", password: "b" });
  await wait(100);
  expect(await answer).toEqual({ success: true, code: 0, data: { uid: 7, nickName: "Ann" } });

  service.cut();
  const nextPage = connectedChannels();
  const again = nextPage.call("accounts", "autoLoginWithParameters");
  await wait(5_000);
  expect(await again).toEqual({ code: 0, uid: 7, nickName: "Ann", isNewUser: false });

  // The sign-in was revoked meanwhile: the user is told when the service is online again.
  service.answers.autoLoginWithParameters = { code: 100, error: "Signed in elsewhere" };
  service.online = true;
  await wait(5_000);
  expect(service.lastArgs.autoLoginWithParameters).toEqual({ signin: "secret" });
  const broadcastData = { code: 100, description: "Signed in elsewhere" };
  expect(nextPage.events).toEqual([["portix_acctra.event", { broadcastName: "kickOff", broadcastData }]]);
  expect(await nextPage.call("accounts", "autoLoginWithParameters")).toMatchObject({ code: 1 });
});

test("a user treated as signed in while a slow connection opens is signed in on it too", async () => {
  const account = { signin: "secret", user: { uid: 7 } };
  await keptAccount.write(account);
  service.delay = 6_000;
  const { call } = connectedChannels();
  const user = call("accounts", "autoLoginWithParameters");
  await wait(15_000);
  expect(await user).toMatchObject({ code: 0, uid: 7 });
  expect(service.received).toEqual(["hello", "autoLoginWithParameters", "ping"]);
});

test("a user who signs out offline is signed out by the service after reconnecting", async () => {
  service.answers.accountLogin = { success: true, code: 0, data: { uid: 7 }, signin: "secret" };
  const { call } = connectedChannels();
  void call("accounts", "accountLogin", { account: "a", password: "b" });
  await wait(100);
  service.cut();
  await call("accounts", "logoutWithParameters");
  await wait(30_000);
  service.online = true;
  service.received = [];
  await wait(6_000);
  expect(service.received).toEqual(["hello", "logoutWithParameters"]);
  expect(service.lastArgs.logoutWithParameters).toEqual({ signin: "secret" });
});
