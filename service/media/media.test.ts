import { setTimeout as pause } from "node:timers/promises";
import { expect, test } from "vitest";
import { MeetingService as Meeting } from "../../protocol/catalogue";
import { screenUid } from "../../protocol/uids";
import { meetingOfThree } from "../testing/meetingOfThree";
import { stopClock } from "../testing/stopClock";
import type { TestClient } from "../testing/TestClient";

const ticket = async (client: TestClient) => (await client.call("portix_acctra", "getOptWithParameters")).opt as string;

test("a stream needs its owner's ticket, and a screen is accepted only while it is shared", async () => {
  const { room: roomName, a, b, c } = await meetingOfThree();
  const join = async (client: TestClient, uid: string, token: string) =>
    (await client.call("media", "join", { token, roomName, uid })).code;
  const used = await ticket(a);
  expect(await join(a, a.uid, used)).toBe(0);
  expect(await join(a, a.uid, used)).toBe(10002);
  expect(await join(b, b.uid, await ticket(a))).toBe(10002);
  expect(await join(b, a.uid, await ticket(b))).toBe(10004);
  expect(await join(c, c.uid, c.signin)).toBe(0);
  expect(await join(a, screenUid(a.uid), await ticket(a))).toBe(10000);
  const share = { meetingid: roomName, operType: 0, MemberFStatus: 4 };
  expect(await a.ask(Meeting.vmtgMtgmgrUpdateMeetingShareStatus, share)).toMatchObject({ rescode: 0 });
  expect(await join(a, screenUid(a.uid), await ticket(a))).toBe(0);

  await a.ask(Meeting.vmtgMtgmgrUpdateMeetingShareStatus, { ...share, operType: 1 });
  expect(await c.event("left")).toEqual({ uid: screenUid(a.uid), reason: 0 });
});

test("only members learn the password of the TURN server", async () => {
  const iceServers = [{ urls: "turn:turn.example", username: "ann", credential: "secret" }];
  const { room: roomName, a, service } = await meetingOfThree({ iceServers });
  const stranger = await service.guest();
  const told = [
    await stranger.call("link", "hello"),
    await stranger.call("media", "join", { token: stranger.signin, roomName, uid: stranger.uid }),
  ];
  expect(JSON.stringify(told)).not.toContain("secret");
  expect(await a.call("media", "join", { token: await ticket(a), roomName, uid: a.uid })).toMatchObject({ iceServers });
});

test("a script gets only so many tickets, and long signals make it wait: both would fill the memory", async () => {
  const { room: roomName, a, c } = await meetingOfThree();
  stopClock();
  await c.call("media", "join", { token: c.signin, roomName, uid: c.uid });
  const signal = () => c.call("media", "signal", { uid: c.uid, data: { sdp: "x".repeat(190_000) } });
  for (let sent = 0; sent < 27; sent += 1) await signal();
  expect(await Promise.race([signal(), pause(100, "waits")])).toBe("waits");

  const tickets = await Promise.all(Array.from({ length: 1100 }, () => ticket(a)));
  expect(tickets.filter(Boolean)).toHaveLength(1000);
});

test("a member is muted for all as soon as the host takes his right away", async () => {
  const { room: roomName, a, b, c } = await meetingOfThree();
  for (const client of [a, b]) {
    await client.call("media", "join", { token: await ticket(client), roomName, uid: client.uid });
  }
  const on = { audio: true, video: true, width: 640, height: 360, rotation: 0 };
  await b.call("media", "state", { uid: b.uid, ...on });
  const { streams } = await c.call("media", "join", { token: c.signin, roomName, uid: c.uid });
  expect(streams).toContainEqual({ uid: b.uid, ...on });

  const taken = { meetingid: roomName, member: b.uid, MemberFAuthority: 2 };
  await a.ask(Meeting.vmtgMtgmgrUpdateMeetingMemberMedia, taken);
  expect(await c.event("state")).toEqual({ uid: b.uid, ...on, audio: false });
  await b.call("media", "state", { uid: b.uid, ...on });
  await b.call("media", "signal", { uid: b.uid, to: c.uid, data: { sdp: "…" } });
  expect(await c.event("signal")).toEqual({ from: b.uid, to: c.uid, data: { sdp: "…" } });
  expect(c.events.filter(({ data }) => (data as { audio?: boolean }).audio)).toEqual([]);
});
