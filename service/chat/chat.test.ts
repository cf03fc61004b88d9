import { expect, test } from "vitest";
import { startTestService } from "../testing/testService";

async function threeInARoom() {
  const service = await startTestService();
  const a = await service.signIn("13800000001");
  const b = await service.signIn("13800000002");
  const c = await service.guest();
  const room = service.meeting(a);
  for (const client of [a, b, c]) expect(await client.join(room)).toBe(0);
  await a.event("didJoinMembers", ({ members }) => JSON.stringify(members).includes(c.uid));
  for (const client of [a, b, c]) client.received.length = 0;
  return { service, room: Number(room), a, b, c };
}

const line = (room: number, user?: string) => ({
  receiver: { id: room, type: "ChatRoom" },
  sender: { id: 1, type: "User" },
  chatContent: { dataType: 5, content: "hello", ...(user ? { user: { id: Number(user), type: "User" } } : {}) },
});

test("a line reaches the others under its true sender, a private one only whom it names", async () => {
  const { room, a, b, c } = await threeInARoom();
  await a.call("portix_chatto", "sendMessage", line(room, b.uid));
  await a.call("portix_chatto", "sendMessage", line(room));
  const said = { sender: { id: Number(a.uid), type: "User" }, target: { id: room, type: "ChatRoom" }, state: 3 };
  expect(await c.event("afterReceivingMessage")).toMatchObject(said);
  expect([a, b, c].map(({ events }) => events.length)).toEqual([0, 2, 1]);
});

test("a new name comes with the picture that stays", async () => {
  const { room: chatRoomId, a, b } = await threeInARoom();
  await b.call("portix_chatto", "setUserInfoInChatRoom", { chatRoomId, infos: { photo: "https://example.org/b.png" } });
  await b.call("portix_chatto", "setUserInfoInChatRoom", { chatRoomId, infos: { nick: "Bea" } });
  const infos = { nick: "Bea", photo: "https://example.org/b.png" };
  expect(await a.event("didUserInfoSet", (data) => JSON.stringify(data).includes("Bea"))).toMatchObject({ infos });
});

test("who leaves hears nothing more, and may leave twice", async () => {
  const { room: chatRoomId, a, b, c } = await threeInARoom();
  for (const _ of [1, 2]) {
    expect(await b.call("portix_chatto", "leaveChatRoom", { chatRoomId })).toMatchObject({ success: true });
  }
  await a.call("portix_chatto", "sendMessage", line(chatRoomId));
  await c.event("afterReceivingMessage");
  expect(c.events.map(({ name }) => name)).toEqual(["didChatRoomMemberLeave", "afterReceivingMessage"]);
  expect(b.events).toEqual([]);
});
