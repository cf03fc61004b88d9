import { appendFileSync, readdirSync } from "node:fs";
import { join } from "node:path";
import { setTimeout as pause } from "node:timers/promises";
import { create, type DescMessage, type MessageInitShape, toBinary } from "@bufbuild/protobuf";
import { expect, test, vi } from "vitest";
import { WhiteBoardService as Board, MeetingService } from "../../protocol/catalogue";
import {
  WhiteBoardCreateSessionNotifySchema,
  WhiteBoardPaintNotifySchema,
} from "../../protocol/generated/broadcast_pb";
import { NotifySchema } from "../../protocol/generated/whiteboard_pb";
import { BoardFile } from "../rooms/BoardFile";
import { changeMeeting, MeetingStatus } from "../store/meetings";
import { meetingOfThree } from "../testing/meetingOfThree";
import { stopClock } from "../testing/stopClock";
import type { TestClient } from "../testing/TestClient";
import type { TestService } from "../testing/testService";

const isNotify = ({ name }: { name: string }) => name.startsWith("WhiteBoard");
const notifies = (client: TestClient) => client.events.filter(isNotify);
const sequences = (client: TestClient) => notifies(client).map(({ data }) => (data as { sequence: bigint }).sequence);
const upTo = (last: number) => Array.from({ length: last }, (_, index) => BigInt(index + 1));

/** A meeting of three, whose host has opened the whiteboard as the app does. */
async function openBoard(changes?: Parameters<typeof meetingOfThree>[0]) {
  const meeting = await meetingOfThree(changes);
  const { a, room: roomId } = meeting;
  const share = { meetingid: roomId, operType: 0, MemberFStatus: 16 };
  await a.ask(MeetingService.vmtgMtgmgrUpdateMeetingShareStatus, share);
  const { sessionId } = await a.ask(Board.vmtgWhiteBoardCreateSession, { roomId });
  const board = { roomId, sessionId };
  expect(await meeting.b.ask(Board.vmtgWhiteBoardLogin, { roomId })).toMatchObject({ rescode: 3660011 });
  for (const pageId of [1n, 2n, 3n, 4n, 5n]) await a.ask(Board.vmtgWhiteBoardAddPage, { ...board, pageId });
  return { ...meeting, board };
}

const paint = (paintId: number, size = 10) => ({
  pageId: 1n,
  data: { paintId: BigInt(paintId), paintStream: new Uint8Array(size).fill(paintId), timeStamp: 5n },
});

test("a member who was cut off while others drew gets every step exactly once, in order", async () => {
  const { service, a, b, c, board } = await openBoard();
  await a.ask(Board.vmtgWhiteBoardPaint, { ...board, ...paint(1), msgSec: 7n });
  await c.event("WhiteBoardPaintNotify");
  const before = notifies(c);
  await c.cut();
  await a.ask(Board.vmtgWhiteBoardUndoPaint, { ...board, pageId: 1n, paintId: 1n });
  await a.ask(Board.vmtgWhiteBoardGoPage, { ...board, pageId: 3n });
  await a.ask(Board.vmtgWhiteBoardPaint, { ...board, ...paint(2) });
  const { client } = await c.back(service.appOrigin);
  await a.ask(Board.vmtgWhiteBoardGoPage, { ...board, pageId: 2n });
  await client.event("WhiteBoardGoPageNotify", ({ pageId }) => pageId === 2n);
  expect([...before, ...notifies(client)]).toEqual(notifies(b));
  expect(sequences(b)).toEqual(upTo(11));
  expect(notifies(b)[6]?.data).toMatchObject({ uid: a.uid, msgSec: 7n, paintId: 1n, timeStamp: 5n });
  const now = { sessionId: board.sessionId, sequence: 11n };
  expect(await client.ask(Board.vmtgWhiteBoardHeartbeat, board)).toMatchObject({ ...now, pageId: 2n });
  expect(await client.ask(Board.vmtgWhiteBoardGetSession, board)).toMatchObject({ ...now, actviePageId: 2n });
});

test("a board goes on after the service was killed, with all drawings except a half-written last step", async () => {
  const { service, a, b, c, room: meetingid, board } = await openBoard();
  const right = { meetingid, member: b.uid, MemberFAuthority: 16 };
  await a.ask(MeetingService.vmtgMtgmgrUpdateMeetingMemberShared, right);
  await a.ask(Board.vmtgWhiteBoardPaint, { ...board, ...paint(1) });
  await b.ask(Board.vmtgWhiteBoardPaint, { ...board, ...paint(2) });
  await a.ask(Board.vmtgWhiteBoardGoPage, { ...board, pageId: 3n });
  await c.event("WhiteBoardGoPageNotify");
  const whole = { ...board, beginSeq: 1n, endSeq: -1n };
  const { notifyList } = await c.ask(Board.vmtgWhiteBoardGetIntervalNotify, whole);
  // The service writes nothing when it stops, so the file is the same as after a kill.
  await service.restart(() => appendFileSync(join(service.dataFolder, "whiteboards", meetingid), "\x7fhalf"));

  const { client: viewer } = await c.back(service.appOrigin);
  const { memberStatus } = await viewer.ask(MeetingService.vmtgMtgmgrQueryMeetingOnlineMemberList, { meetingid });
  expect(memberStatus).toMatchObject([{ member: a.uid, MemberFStatus: 16 }, { member: b.uid }, { member: c.uid }]);
  expect(await viewer.ask(Board.vmtgWhiteBoardGetIntervalNotify, whole)).toMatchObject({ notifyList });
  expect(await viewer.ask(Board.vmtgWhiteBoardGetSession, board)).toMatchObject({ actviePageId: 3n, sequence: 9n });
  const { client: painter } = await b.back(service.appOrigin);
  const undo = { ...board, pageId: 1n, paintId: 2n };
  expect(await painter.ask(Board.vmtgWhiteBoardUndoPaint, undo)).toMatchObject({ rescode: 0 });
  await viewer.event("WhiteBoardUndoPaintNotify", ({ sequence }) => sequence === 10n);
  const { client: owner } = await a.back(service.appOrigin);
  expect(await owner.ask(Board.vmtgWhiteBoardEndSession, board)).toMatchObject({ rescode: 0 });
  expect(readdirSync(join(service.dataFolder, "whiteboards"))).toEqual([]);
});

test("all open boards of an organiser share one limit, also after a restart", async () => {
  const { service, a, board } = await openBoard();
  const other = service.meeting(a);
  changeMeeting(service.store, other, { status: MeetingStatus.running });
  await service.restart(() => {
    const file = new BoardFile(service.dataFolder, other);
    file.begin();
    const add = <Told extends DescMessage>(told: Told, fields: MessageInitShape<Told>) => {
      const notifyData = toBinary(told, create(told, fields));
      file.add(create(NotifySchema, { notifyName: told.name, notifyData }));
    };
    add(WhiteBoardCreateSessionNotifySchema, { uid: a.uid, sessionId: "1" });
    add(WhiteBoardPaintNotifySchema, { paintStream: new Uint8Array(99_950_000) });
  });
  const { client } = await a.back(service.appOrigin);
  const draw = async (size: number) => {
    return (await client.ask(Board.vmtgWhiteBoardPaint, { ...board, ...paint(size, size) })).rescode;
  };
  expect([await draw(1000), await draw(60_000)]).toEqual([0, 3660023]);
});

test.each([
  [
    "loses his connection",
    async (owner: TestClient, { appOrigin }: TestService) => {
      await owner.cut();
      return async () => (await owner.back(appOrigin)).client;
    },
  ],
  [
    "signs in on another device",
    async (_: TestClient, service: TestService, room: string) => {
      const tablet = await service.signIn("13800000001", "tablet");
      return async () => {
        await tablet.join(room);
        return tablet;
      };
    },
  ],
])("a board waits longer than a seat for its owner, if nobody else who may draw is there: he %s", async (_, leave) => {
  const { service, a, b, c, room, board } = await openBoard({ times: { seatAfterLoss: 1, nextCode: 0 } });
  const right = { meetingid: room, member: b.uid, MemberFAuthority: 16 };
  await a.ask(MeetingService.vmtgMtgmgrUpdateMeetingMemberShared, right);
  const comeBack = await leave(a, service, room);
  // Until now, he could have got the board.
  await b.ask(Board.vmtgWhiteBoardHeartbeat, board);
  await b.cut();
  await c.event("didChatRoomMemberLeave", ({ members }) => JSON.stringify(members).includes(b.uid));
  const client = await comeBack();
  expect(await client.ask(Board.vmtgWhiteBoardPaint, { ...board, ...paint(1) })).toMatchObject({ rescode: 0 });
});

/** The user opens the meeting on a new page. */
async function openAgain(service: TestService, { device, uid, signin }: TestClient, room: string): Promise<TestClient> {
  const page = await service.connect(device);
  await page.call("portix_acctra", "autoLoginWithParameters", { signin });
  await page.as(uid, signin);
  await page.join(room);
  return page;
}

test("a board goes on while its owner reloads his page", async () => {
  const { service, a, b, c, room, board } = await openBoard({ times: { seatAfterClose: 0.1 } });
  await a.close();
  await b.close();
  await c.event("didChatRoomMemberLeave");
  const reloaded = await openAgain(service, a, room);
  expect(await reloaded.ask(Board.vmtgWhiteBoardPaint, { ...board, ...paint(1) })).toMatchObject({ rescode: 0 });
  expect(notifies(c).map(({ name }) => name)).not.toContain("WhiteBoardEndSessionNotify");
});

test.each([
  ["loses his connection", "cut", { seatAfterLoss: 0.1, boardAfterLoss: 0.3 }],
  ["closes his page", "close", { seatAfterClose: 0.1, seatAfterLoss: 0.3 }],
] as const)("a board ends soon after its owner %s, if he does not come back", async (_, leave, times) => {
  const { a, c } = await openBoard({ times });
  await a[leave]();
  await c.event("WhiteBoardEndSessionNotify");
});

test("the board of a member who leaves passes to the host, or to another who may draw, and back when he returns", async () => {
  const { service, a, b, c, room, board } = await openBoard();
  const right = { meetingid: room, member: b.uid, MemberFAuthority: 16 };
  await a.ask(MeetingService.vmtgMtgmgrUpdateMeetingMemberShared, right);
  const sharerFor = async (client: TestClient) => {
    const { memberStatus } = await client.ask(MeetingService.vmtgMtgmgrQueryMeetingOnlineMemberList, right);
    return memberStatus.filter(({ MemberFStatus }) => MemberFStatus & 16).map(({ member }) => member);
  };
  const leave = (client: TestClient) => client.call("portix_chatto", "leaveChatRoom", { chatRoomId: Number(room) });
  await a.ask(MeetingService.vmtgMtgmgrUpdateMeetingHost, { meetingid: room, member: c.uid });
  expect(await sharerFor(c)).toEqual([a.uid]);
  await leave(a);
  expect(await sharerFor(b)).toEqual([c.uid]);
  await b.cut();
  await leave(c);
  await service.restart();
  const { client } = await b.back(service.appOrigin);
  expect(await sharerFor(client)).toEqual([b.uid]);
  expect(await client.ask(Board.vmtgWhiteBoardPaint, { ...board, ...paint(1) })).toMatchObject({ rescode: 0 });
  await openAgain(service, c, room);
  expect(await sharerFor(client)).toEqual([b.uid]);
  const owner = await openAgain(service, a, room);
  expect(await sharerFor(client)).toEqual([a.uid]);
  expect(client.events.map(({ name }) => name)).not.toContain("WhiteBoardEndSessionNotify");
  expect(await owner.ask(Board.vmtgWhiteBoardEndSession, board)).toMatchObject({ rescode: 0 });
});

test("a long history comes in several answers", async () => {
  const { a, b, board } = await openBoard();
  for (let id = 1; id <= 220; id += 1) await a.ask(Board.vmtgWhiteBoardPaint, { ...board, ...paint(id) });
  for (let id = 221; id <= 229; id += 1) await a.ask(Board.vmtgWhiteBoardPaint, { ...board, ...paint(id, 60_000) });
  const pieces: bigint[][] = [];
  for (let beginSeq = 0n, endSeq = -1n; endSeq !== 0n; ) {
    const answer = await b.ask(Board.vmtgWhiteBoardGetIntervalNotify, { ...board, beginSeq, endSeq });
    pieces.push(answer.notifyList.map(({ sequence }) => sequence));
    beginSeq = (pieces.at(-1)?.at(-1) ?? 0n) + 1n;
    endSeq = beginSeq > answer.lastSequence ? 0n : answer.lastSequence;
  }
  expect(pieces.map(({ length }) => length)).toEqual([200, 34, 1]);
  expect(pieces.flat()).toEqual(upTo(235));
  const middle = await b.ask(Board.vmtgWhiteBoardGetIntervalNotify, { ...board, beginSeq: 7n, endSeq: 8n });
  expect(middle).toMatchObject({ lastSequence: 8n, notifyList: [{ sequence: 7n }, { sequence: 8n }] });
});

type Act = (client: TestClient, board: { roomId: string; sessionId: string }) => Promise<unknown>;

test.each<[string, number, Act]>([
  ["draws too much", 13, (host, board) => host.ask(Board.vmtgWhiteBoardPaint, { ...board, ...paint(1, 60_000) })],
  ["turns pages too often", 50, (host, board) => host.ask(Board.vmtgWhiteBoardGoPage, { ...board, pageId: 2n })],
])("a host who %s waits with his next drawing, and with nothing else", async (_, times, act) => {
  const { a, room: meetingid, board } = await openBoard();
  stopClock();
  const now = performance.now();
  for (let done = 0; done < times; done += 1) await act(a, board);
  // An hour earlier: if one of these had to wait, its answer would not come.
  vi.mocked(performance.now).mockReturnValue(now - 3_600_000);
  await a.ask(MeetingService.vmtgMtgmgrMeetingLock, { meetingid, opertype: 0 });
  await a.ask(Board.vmtgWhiteBoardHeartbeat, board);
  await a.ask(Board.vmtgWhiteBoardGetIntervalNotify, { ...board, beginSeq: 1n, endSeq: -1n });
  await a.ask(Board.vmtgWhiteBoardEndSession, board);
  vi.mocked(performance.now).mockReturnValue(now);
  expect(await Promise.race([act(a, board), pause(100, "waits")])).toBe("waits");
});

test("a member needs the right and an existing page to draw, and can only undo his own drawings", async () => {
  const { a, b, room, board } = await openBoard();
  const page = { ...board, pageId: 1n };
  const code = async (answer: Promise<{ rescode: number }>) => (await answer).rescode;
  expect(await code(b.ask(Board.vmtgWhiteBoardPaint, { ...board, ...paint(1) }))).toBe(3660001);
  expect(await code(b.ask(Board.vmtgWhiteBoardGoPage, page))).toBe(3660001);
  const rights = { meetingid: room, member: b.uid, MemberFAuthority: 16 };
  await a.ask(MeetingService.vmtgMtgmgrUpdateMeetingMemberShared, rights);
  expect(await code(b.ask(Board.vmtgWhiteBoardPaint, { ...board, ...paint(1) }))).toBe(0);
  expect(await code(b.ask(Board.vmtgWhiteBoardPaint, { ...board, ...paint(1, 65_537) }))).toBe(3660023);
  expect(await code(b.ask(Board.vmtgWhiteBoardPaint, { ...board, ...paint(1), pageId: 6n }))).toBe(3660031);
  expect(await code(b.ask(Board.vmtgWhiteBoardPaint, { ...board, pageId: 1n }))).toBe(3600001);
  expect(await code(a.ask(Board.vmtgWhiteBoardUndoPaint, { ...page, paintId: 1n }))).toBe(3660032);
  expect(await code(b.ask(Board.vmtgWhiteBoardUndoPaint, { ...page, paintId: 1n }))).toBe(0);
  expect(await code(a.ask(Board.vmtgWhiteBoardAddPage, page))).toBe(3660030);
  expect(await code(a.ask(Board.vmtgWhiteBoardAddPage, { ...board, pageId: 6n }))).toBe(3660022);
  expect(await code(b.ask(Board.vmtgWhiteBoardCreateSession, { roomId: room }))).toBe(3660010);
  expect(await code(b.ask(Board.vmtgWhiteBoardEndSession, board))).toBe(3660001);
  const outdated = await b.ask(Board.vmtgWhiteBoardGetSession, { ...board, sessionId: "1" });
  expect(outdated).toMatchObject({ rescode: 3660011, sessionId: board.sessionId });
});

test("a board ends only once, and a new one has another id", async () => {
  const { a, b, room: roomId, board } = await openBoard();
  for (const _ of ["once", "again"]) {
    expect(await a.ask(Board.vmtgWhiteBoardEndSession, board)).toMatchObject({ rescode: 0 });
  }
  await b.event("WhiteBoardEndSessionNotify");
  expect(await b.ask(Board.vmtgWhiteBoardLoginOut, board)).toMatchObject({ rescode: 0 });
  expect(sequences(b)).toEqual(upTo(7));
  const ids = [board.sessionId];
  for (const _ of [1, 2]) ids.push((await a.ask(Board.vmtgWhiteBoardCreateSession, { roomId })).sessionId);
  expect(new Set(ids).size).toBe(3);
  expect(await a.ask(Board.vmtgWhiteBoardHeartbeat, board)).toMatchObject({ rescode: 3660011 });
});
