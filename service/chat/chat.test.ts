import { expect, test } from "vitest";
import { KVMessageContentManager } from "../../protocol/KVMessageContentManager";
import { tryLater } from "../../protocol/tryLater";
import { meetingOfThree } from "../testing/meetingOfThree";
import { stopClock } from "../testing/stopClock";
import type { TestClient } from "../testing/TestClient";
import { startTestService } from "../testing/testService";

const line = (room: string, user?: string, message = "hello") => ({
  receiver: { id: Number(room), type: "ChatRoom" },
  sender: { id: 1, type: "User" },
  chatContent: {
    dataType: 5,
    content: KVMessageContentManager.packageContent(message),
    ...(user ? { user: { id: Number(user), type: "User" } } : {}),
  },
});

test("a line reaches the others with its true sender, a private one only its receiver", async () => {
  const { room, a, b, c } = await meetingOfThree();
  await a.call("portix_chatto", "sendMessage", line(room, b.uid));
  await a.call("portix_chatto", "sendMessage", line(room));
  const said = {
    sender: { id: Number(a.uid), type: "User" },
    target: { id: Number(room), type: "ChatRoom" },
    state: 3,
  };
  expect(await c.event("afterReceivingMessage")).toMatchObject(said);
  expect([a, b, c].map(({ events }) => events.length)).toEqual([0, 2, 1]);
});

test("a line that is sent again appears once, even if its sender has lost his seat meanwhile", async () => {
  const { service, room, a, b, c } = await meetingOfThree({ times: { seatAfterLoss: 0.1 } });
  const send = (client: TestClient, uuid: string) =>
    client.call("portix_chatto", "sendMessage", { ...line(room, undefined, uuid), uuid });
  const first = await send(b, "one");
  expect(await send(b, "one")).toEqual(first);
  await b.cut();
  await a.event("didChatRoomMemberLeave");
  const { client } = await b.back(service.appOrigin);
  expect(await send(client, "one")).toEqual(first);
  // Another member's line may have the same id.
  for (const writer of [a, client]) expect(await send(writer, "two")).toMatchObject({ success: true });
  await c.event("afterReceivingMessage", (data) => JSON.stringify(data).includes("two"));
  await c.call("link", "ping");
  expect(c.events.filter(({ name }) => name === "afterReceivingMessage")).toHaveLength(3);
});

test("a line or a name with a forbidden word reaches nobody, and its sender is told", async () => {
  const { room, a, b, c } = await meetingOfThree({ forbidden: ['s\u00e3o "x"'] });
  const refused = { success: false, code: 3640011 };
  expect(await a.call("portix_chatto", "sendMessage", line(room, undefined, 'It is S\u00c3O "X"!'))).toMatchObject(
    refused,
  );
  expect(await a.call("portix_chatto", "sendMessage", line(room, b.uid, 's\u00e3o "x"'))).toMatchObject(refused);
  const infos = { nick: 'S\u00c3O "X"' };
  expect(await a.call("portix_chatto", "setUserInfoInChatRoom", { chatRoomId: Number(room), infos })).toMatchObject({
    code: 3640010,
  });
  await a.call("portix_chatto", "sendMessage", line(room));
  await c.event("afterReceivingMessage");
  expect([b, c].map(({ events }) => events.length)).toEqual([1, 1]);
});

test("the service accepts the longest text that the app sends, and no longer one", async () => {
  const { room, a } = await meetingOfThree();
  const send = (text: string) => a.call("portix_chatto", "sendMessage", line(room, undefined, text));
  expect(await send(` ${"字".repeat(500)} `)).toMatchObject({ code: 0 });
  expect(await send("x".repeat(501))).toMatchObject({ success: false, code: 3600001 });
});

test("a new name is sent with the unchanged picture, if the others can read it", async () => {
  const { service, room, a, b, c } = await meetingOfThree();
  const chatRoomId = Number(room);
  const photo = `${service.appOrigin}/kestova/b.png`;
  await b.call("portix_chatto", "setUserInfoInChatRoom", { chatRoomId, infos: { photo } });
  await b.call("portix_chatto", "setUserInfoInChatRoom", { chatRoomId, infos: { nick: "Bea" } });
  const infos = { nick: "Bea", photo };
  expect(await a.event("didUserInfoSet", (data) => JSON.stringify(data).includes("Bea"))).toMatchObject({ infos });

  // A picture of another website is ignored, and the name still arrives. A guest has no picture.
  await b.call("portix_chatto", "setUserInfoInChatRoom", {
    chatRoomId,
    infos: { nick: "B", photo: "https://example.org/b.png" },
  });
  await c.call("portix_chatto", "setUserInfoInChatRoom", { chatRoomId, infos: { nick: "C", photo: infos.photo } });
  const heard = (nick: string) => a.event("didUserInfoSet", (data) => (data.infos as { nick: string }).nick === nick);
  expect(await heard("B")).toMatchObject({ infos: { nick: "B", photo: infos.photo } });
  expect((await heard("C")) as object).toHaveProperty("infos", { nick: "C" });

  for (const nick of ["Bea ".repeat(17), " "])
    expect(await b.call("portix_chatto", "setUserInfoInChatRoom", { chatRoomId, infos: { nick } })).toMatchObject({
      code: 3600001,
    });
});

test("a member who floods the chat is stopped, and slow readers stay connected", async () => {
  const { room, a, b, c } = await meetingOfThree();
  stopClock();
  c.socket.pause();
  const long = line(room, undefined, "x".padStart(7000));
  const answers = await Promise.all(Array.from({ length: 3000 }, () => a.call("portix_chatto", "sendMessage", long)));
  expect([answers[0]?.code, answers.at(-1)?.code]).toEqual([0, tryLater]);
  c.socket.resume();
  expect(await b.call("portix_chatto", "sendMessage", line(room))).toMatchObject({ code: 0 });
  await c.event("afterReceivingMessage", ({ sender }) => (sender as { id: number }).id === Number(b.uid));
});

test("a member who causes very many tiny events is stopped, before others have missed too many to catch up", async () => {
  const { room, c } = await meetingOfThree();
  const name = { chatRoomId: Number(room), infos: { nick: "Bob" } };
  stopClock();
  const answers = await Promise.all(
    Array.from({ length: 1000 }, () => c.call("portix_chatto", "setUserInfoInChatRoom", name)),
  );
  expect([answers[0]?.code, answers.at(-1)?.code]).toEqual([0, tryLater]);
});

test("a member who has left gets no more events, and may leave twice", async () => {
  const { room, a, b, c } = await meetingOfThree();
  for (const _ of [1, 2]) {
    expect(await b.call("portix_chatto", "leaveChatRoom", { chatRoomId: Number(room) })).toMatchObject({
      success: true,
    });
  }
  await a.call("portix_chatto", "sendMessage", line(room));
  await c.event("afterReceivingMessage");
  expect(c.events.map(({ name }) => name)).toEqual(["didChatRoomMemberLeave", "afterReceivingMessage"]);
  expect(b.events).toEqual([]);
});

test("a caller who guesses a meeting's password is stopped, and a class that knows it can join at once", async () => {
  const service = await startTestService();
  const host = await service.signIn("13800000001");
  const number = service.meeting(host, { joinpasswd: "123456" });
  const members = await Promise.all(Array.from({ length: 60 }, (_, index) => service.guest(`device ${index}`)));
  const join = (client: TestClient, JoinPasswd: string) => client.join(number, { JoinPasswd });
  expect(new Set(await Promise.all(members.slice(1).map((member) => join(member, "123456"))))).toEqual(new Set([0]));
  const thief = members[0] as TestClient;
  const guesses = await Promise.all(Array.from({ length: 60 }, (_, index) => join(thief, String(index))));
  expect(guesses).toEqual(guesses.map((_, index) => (index < 50 ? 10003 : tryLater)));
  expect(await join(thief, "123456")).toBe(tryLater);
});
