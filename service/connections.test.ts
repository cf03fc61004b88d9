import { once } from "node:events";
import { expect, test } from "vitest";
import { WebSocket } from "ws";
import { allFunctions, MeetingService } from "../protocol/catalogue";
import { encodeFrame } from "../protocol/frames";
import type { Value, ValueMap } from "../protocol/values";
import { meetingOfThree } from "./testing/meetingOfThree";
import type { TestClient } from "./testing/TestClient";
import { startTestService } from "./testing/testService";

test("each call gets one answer, and an unknown one an error", async () => {
  const service = await startTestService();
  const client = await service.connect();
  const request = { mFunctionName: "fly", mRequestData: new Uint8Array() };
  const answers = [
    client.ask(MeetingService.vmtgMtgmgrGetPresetDoc, {}).then(({ rescode }) => rescode),
    client.call("nowhere", "fly").catch((error) => error.message),
    client.call("portix_service", "sendRequestWithParameters", request),
    client.call("link", "ping"),
  ];
  expect(await Promise.all(answers)).toEqual([0, "fly: missing", expect.objectContaining({ srvResCode: -1 }), {}]);
});

test("the log names both addresses when a page of another one is refused, and a proxy that hides the users'", async () => {
  const listen = { host: "localhost", appPort: 0, sitePort: 0 };
  const service = await startTestService({ listen });
  const open = (origin: string) => {
    const socket = new WebSocket(`${service.appOrigin.replace("http", "ws")}/ws`, { headers: { origin } });
    return once(socket, "open").finally(() => socket.close());
  };
  await expect(open("https://www.meet.example")).rejects.toThrow("403");
  await open(service.appOrigin);
  await open(service.appOrigin);
  expect(service.logged).toEqual([
    `a page of https://www.meet.example refused: appOrigin is ${service.appOrigin}`,
    expect.stringContaining("X-Forwarded-For"),
  ]);
});

test("a user who disconnects while his calls are queued leaves no seat behind", async () => {
  const { service, room, a } = await meetingOfThree({ times: { seatAfterLoss: 0.1 } });
  const late = await service.signIn("13800000004");
  const send = (id: number, ch: string, m: string, args: ValueMap) =>
    late.socket.send(encodeFrame({ id, ch, m, a: args }));
  // Checking a password takes a while.
  send(101, "portix_acctra", "accountLogin", { account: "13800000005", password: "wrong" });
  send(102, "portix_chatto", "joinChatRoom", { chatRoomId: Number(room) });
  late.socket.close();
  for (const event of ["didJoinMembers", "didChatRoomMemberLeave"]) {
    expect(await a.event(event)).toMatchObject({ members: [{ id: Number(late.uid) }] });
  }
});

test("a page that has missed hundreds of events gets them in order, and then the new ones", async () => {
  const { service, room, a, b } = await meetingOfThree();
  const say = (content: string) =>
    a.call("portix_chatto", "sendMessage", { receiver: { id: Number(room) }, chatContent: { content } });
  const lines = Array.from({ length: 450 }, (_, index) => `line ${index}`);
  await b.cut();
  await Promise.all(lines.slice(0, 400).map(say));
  const [{ client }] = await Promise.all([b.back(service.appOrigin), ...lines.slice(400).map(say)]);
  await client.event("afterReceivingMessage", (data) => JSON.stringify(data).includes("line 449"));
  const heard = client.events.map(({ data }) => (data as { chatContent?: { content: string } }).chatContent?.content);
  expect(heard.filter(Boolean)).toEqual(lines);
});

test("a page that has missed hundreds of events gets them also if the service stops, and those behind a slow call", async () => {
  const { service, room, a, b, c } = await meetingOfThree();
  const say = () =>
    a.call("portix_chatto", "sendMessage", { receiver: { id: Number(room) }, chatContent: { content: "Hello" } });
  await b.cut();
  await Promise.all(Array.from({ length: 400 }, say));
  const { client } = await b.back(service.appOrigin);
  // Checking a password takes a while.
  void client.call("portix_acctra", "accountLogin", { account: "13800000005", password: "wrong" });
  await say();
  const left = once(client.socket, "close");
  // Too large for a frame. The others must not suffer from it.
  c.socket.send("x".repeat(3_100_000));
  await Promise.all([left, service.restart()]);
  expect(client.events.filter(({ name }) => name === "afterReceivingMessage")).toHaveLength(401);
});

test("a page that comes back has only one connection: a script could leave hundreds behind, full of unread events", async () => {
  const { service, b } = await meetingOfThree();
  const left = once(b.socket, "close");
  expect((await b.back(service.appOrigin)).answer).toMatchObject({ success: true });
  await left;
});

test("a meeting goes on while another user floods the service", async () => {
  const { service, room, a, b } = await meetingOfThree();
  const flooder = await service.signIn("13800000004");
  for (let made = 0; made < 20; made += 1) service.meeting(flooder);
  const { begin } = service.store.row<{ begin: string }>("SELECT begin FROM meetings LIMIT 1") ?? { begin: "" };
  const day = { beginTime: begin, endTime: begin, rows: 20, pageIndex: 0, cycleType: 0 };
  const lists = Array.from({ length: 300 }, () => flooder.ask(MeetingService.vmtgMtgmgrQueryMeetingSchedule, day));
  expect((await lists[0])?.meetingInfo).toHaveLength(20);
  const line = { receiver: { id: Number(room), type: "ChatRoom" }, chatContent: { text: "Hello" } };
  await a.call("portix_chatto", "sendMessage", line);
  await b.event("afterReceivingMessage");
  const answered = flooder.received.filter((frame) => "answer" in frame).length;
  expect(answered).toBeLessThan(100);
});

test("a user's 101st page replaces his most silent one outside meetings", async () => {
  const { service, a } = await meetingOfThree();
  const pages: TestClient[] = [];
  for (let opened = 0; opened < 100; opened += 1) {
    const page = await service.connect(a.device);
    await page.call("portix_acctra", "autoLoginWithParameters", { signin: a.signin });
    pages.push(page);
  }
  const areOpen = () => [a, ...pages].map(({ socket }) => socket.readyState === WebSocket.OPEN);
  await expect.poll(areOpen).toEqual([true, false, ...pages.slice(1).map(() => true)]);
});

test("large calls of strangers are refused before they are parsed, and a meeting goes on", async () => {
  const { service, room, a, b, c } = await meetingOfThree();
  const stranger = await service.connect();
  await expect(stranger.call("link", "hello", { page: "x".repeat(20_000) })).rejects.toThrow("too large");
  const zeros = `{"id":1,"ch":"link","m":"hello","a":[${"0,".repeat(1_400_000)}0]}`;
  const script = await Promise.all(Array.from({ length: 20 }, () => service.connect()));
  const cutOff = Promise.all(script.map(({ socket }) => once(socket, "close")));
  for (const { socket } of script) socket.send(zeros);
  const line = { receiver: { id: Number(room), type: "ChatRoom" }, chatContent: { text: "x".repeat(5000) } };
  await a.call("portix_chatto", "sendMessage", line);
  await b.event("afterReceivingMessage");
  await cutOff;
  const guest = await service.guest("outside");
  guest.socket.send("x".repeat(200_000), { fin: false });
  await once(guest.socket, "close");
  // Members may send more.
  for (const member of [a, c]) await member.call("link", "ping", { text: "x".repeat(900_000) });
  // But not in thousands of pieces, which take more memory than the text.
  for (let sent = 0; sent < 4000; sent += 1) c.socket.send("x", { fin: false });
  await once(c.socket, "close");
});

/** The same numbers in every run, so that a failure can be reproduced. */
function randomNumbers(seed: number): (below: number) => number {
  let state = seed;
  return (below) => {
    state = (Math.imul(state, 1_103_515_245) + 12_345) >>> 0;
    return Math.floor((state / 2 ** 32) * below);
  };
}

test("random input from one member stops neither the service nor the other members", async () => {
  // On a busy machine the answers to pings would wait too long behind the calls, and end the connection.
  const { service, room, b, c } = await meetingOfThree({ times: { ping: 1000 } });
  const random = randomNumbers(7);
  const bytes = (length: number) => Uint8Array.from({ length }, () => random(256));
  const oddValues = [
    null,
    -1,
    1e300,
    "",
    "100001",
    [],
    [null],
    {},
    { id: {} },
    Number(room),
    Number(b.uid),
    "x".repeat(9000),
  ];
  const odd = (): Value => oddValues[random(oddValues.length)] as Value;
  const names = [...allFunctions.keys()];
  const methods = {
    link: ["hello", "ping", "resume"],
    media: ["join", "state", "signal", "leave"],
    portix_chatto: ["fetchMembers", "setUserInfoInChatRoom", "sendMessage", "joinChatRoom", "open"],
    portix_acctra: ["registerAccount", "smsLoginWithParameters", "verifySmsCode", "getEmailVerifyCode", "creditLogin"],
    portix_service: ["subscribeBroadcastWithParameters", "sendRequestWithParameters"],
  };
  const keys = ["chatRoomId", "extra", "groups", "mUserGrps", "uid", "to", "data", "infos", "receiver", "chatContent"];
  const moreKeys = ["after", "epoch", "account", "password", "phoneNum", "callingCode", "email", "useType", "token"];

  for (let sent = 0; sent < 10_000; sent += 1) {
    const channels = Object.entries(methods);
    const [ch, known] = channels[random(channels.length)] as [string, string[]];
    const args = Object.fromEntries([...keys, ...moreKeys].filter(() => random(3) === 0).map((key) => [key, odd()]));
    const request = { mFunctionName: names[random(names.length)] as string, mRequestData: bytes(random(40)) };
    const m = known[random(known.length)] as string;
    const frame = encodeFrame({ id: 1_000_000 + sent, ch, m, a: random(2) ? { ...args, ...request } : odd() });
    b.socket.send(random(4) ? frame : frame.slice(0, random(frame.length)));
  }
  b.socket.send(bytes(100));
  await b.call("link", "ping");
  expect(await c.call("portix_chatto", "fetchMembers", { chatRoomId: Number(room) })).toMatchObject({ success: true });
  expect(service.logged.filter((line) => / at /.test(line))).toEqual([]);
});
