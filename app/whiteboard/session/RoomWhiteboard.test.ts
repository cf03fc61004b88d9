import { create } from "@bufbuild/protobuf";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { WhiteBoardAddPageNotifySchema, WhiteBoardPaintNotifySchema } from "../../../protocol/generated/broadcast_pb";
import { KVToast } from "../../core/KVToast";
import { signedIn } from "../../core/signedIn";
import { getLocale } from "../../core/texts/KVLocale";
import { connectHost } from "../../platform/channels/channels";
import { recordingHost } from "../../platform/channels/recordingHost";
import { pause } from "../../platform/pause";
import { type TestAnswers, testServer } from "../../requests/testServer";
import type { Drawing, Paint, Stroke } from "../board/Paint";
import { writePaintStream } from "../board/paintStream";
import type { BoardSession } from "./BoardSession";
import { RoomWhiteboard } from "./RoomWhiteboard";

const stroke: Stroke = { svg: "<svg/>", matrix: [] };
const lost = () => undefined;
const refused = (rescode: number) => () => ({ rescode });

let asked: string[];
let board: RoomWhiteboard;
let answers: TestAnswers;

beforeEach(() => {
  vi.useFakeTimers();
  asked = [];
  answers = {
    CreateSession: () => ({ sessionId: "77", compereHeartBeatInterval: 10n }),
    Login: () => ({ sessionId: "77", heartBeatInterval: 10n }),
    GetSession: () => ({ sessionId: "77", actviePageId: 2n, sequence: 0n }),
    GetIntervalNotify: () => ({ lastSequence: 0n }),
    Heartbeat: () => ({ pageId: 2n, sequence: 0n }),
  };
  const names = ["CreateSession", "Login", "GetSession", "GetIntervalNotify", "Heartbeat", "AddPage", "GoPage"];
  const service = Object.fromEntries(
    [...names, "Paint", "UndoPaint", "EndSession", "LoginOut"].map((name) => [
      `vmtgWhiteBoard${name}`,
      (request: never) => {
        asked.push(name);
        return answers[name] ? answers[name](request) : {};
      },
    ]),
  );
  connectHost(
    recordingHost({
      portix_service: { sendRequestWithParameters: testServer(service) },
      portixlogger: { info: null, error: null },
      portixtallyo: { reportMetrics: null, reportEvent: null },
    }),
  );
  signedIn.change({ uid: "7" });
  board = new RoomWhiteboard({ roomId: "6", mayDraw: true });
});
afterEach(() => {
  board.leave();
  vi.useRealTimers();
});

const pass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000);
const page5 = (sessionId: string) =>
  board.pushes.onWBAddPageNotify?.(create(WhiteBoardAddPageNotifySchema, { uid: "8", sessionId, pageId: 5n }));

test("a board starts with five pages and shows the first", async () => {
  expect(await board.create()).toBe(true);
  await pass(0);
  const pages = Array.from({ length: 5 }, () => "AddPage");
  expect(asked).toEqual(["CreateSession", ...pages, "GetSession", "GoPage", "GetIntervalNotify"]);
  board.end(true);
  await pass(30);
  expect(asked.slice(9)).toEqual(["EndSession"]);
});

test("on a slow line, a board does not wait for each of its pages", async () => {
  const slowly = async () => {
    await pause(100);
    return {};
  };
  Object.assign(answers, { AddPage: slowly, GetSession: slowly, GoPage: slowly });
  void board.create();
  await pass(0.15);
  expect(board.session?.hasHistory).toBe(true);
});

test.each(["AddPage", "GetSession", "GoPage"])("a board that fails at %s leaves no session behind", async (name) => {
  answers[name] = lost;
  expect(await board.create()).toBe(false);
  expect([asked.at(-1), board.session]).toEqual(["EndSession", undefined]);
});

test("a session that is created after the share has ended is ended too", async () => {
  answers.GoPage = async () => {
    board.end();
    return {};
  };
  expect(await board.create()).toBe(false);
  expect([asked.at(-1), board.session]).toEqual(["EndSession", undefined]);
});

test("a viewer joins when the fifth page is added, and follows the sharer into his next session", async () => {
  answers.Login = refused(3660011);
  const joined = board.join();
  await pass(5);
  answers.Login = () => ({ sessionId: "77", heartBeatInterval: 10n });
  page5("77");
  expect(await joined).toBe(true);
  expect([board.session?.sessionId, board.session?.pageId]).toEqual(["77", 2]);
  answers.Login = () => ({ sessionId: "78", heartBeatInterval: 10n });
  page5("78");
  await pass(0);
  expect(board.session?.sessionId).toBe("78");
});

test("without an answer, a viewer tries again until the share ends", async () => {
  answers.Login = lost;
  const joined = board.join();
  await pass(5);
  expect(asked).toEqual(["Login", "Login", "Login"]);
  board.end();
  expect(await joined).toBe(false);
  await pass(30);
  expect(asked).toHaveLength(3);
});

test("acts without an answer are sent again in order, and refused ones are undone with the reason", async () => {
  await board.join();
  await pass(0);
  const { session } = board;
  const sent: string[] = [];
  let isCut = true;
  answers.Paint = ({ pageId, data }: { pageId: bigint; data: { paintId: bigint } }) => {
    sent.push(`${pageId}/${data.paintId}`);
    if (isCut) return undefined;
    return data.paintId === 2n ? { rescode: 3660001 } : {};
  };
  session?.add(stroke, 1);
  session?.add(stroke, 2);
  session?.add(stroke, 2);
  await pass(1);
  expect(KVToast.current?.text).toBe(getLocale("Sign_bad_network"));
  await pass(2);
  expect(KVToast.current).toBeUndefined();
  isCut = false;
  expect(session?.acts.drawings(2)).toHaveLength(2);
  await pass(1.5);
  expect(sent).toEqual(["1/1", "1/1", "1/1", "2/2", "2/3"]);
  expect(session?.acts.drawings(2).map(({ paintId }) => paintId)).toEqual([3]);
  expect(KVToast.current?.text).toBeTruthy();
});

test("missing pushes are fetched from the first missing number on", async () => {
  await board.join();
  await pass(0);
  const asked: [bigint, bigint][] = [];
  const paint = (sequence: bigint) =>
    create(WhiteBoardPaintNotifySchema, {
      ...{ uid: "8", sessionId: "77", sequence, pageId: 2n, paintId: sequence },
      paintStream: writePaintStream(stroke),
    });
  answers.GetIntervalNotify = ({ beginSeq, endSeq }: { beginSeq: bigint; endSeq: bigint }) => {
    asked.push([beginSeq, endSeq]);
    return asked.length === 1 ? undefined : { lastSequence: 4n };
  };
  for (const sequence of [1n, 4n]) board.pushes.onWBPaintNotify?.(paint(sequence));
  await pass(3);
  expect(asked).toEqual([
    [2n, -1n],
    [2n, -1n],
  ]);
  expect(board.session?.acts.drawings(2)).toHaveLength(2);
});

test("the parts of a long stroke are undone and erased together, also after a reload", async () => {
  const partOf = (paintId: bigint, timeStamp: bigint, sequence: bigint) => {
    const paint = { uid: "7", sessionId: "77", pageId: 2n, paintId, timeStamp, paintStream: writePaintStream(stroke) };
    return create(WhiteBoardPaintNotifySchema, { ...paint, sequence });
  };
  await board.join();
  await pass(0);
  // Drawn before the reload.
  for (const part of [partOf(1n, 5n, 1n), partOf(2n, 6n, 2n), partOf(3n, 6n, 3n)]) board.pushes.onWBPaintNotify?.(part);
  const session = board.session as BoardSession;
  const shown = () => session.acts.drawings(2).map(({ paintId }) => paintId);
  const undo = () => session.undo(session.acts.undoList(2).at(-1) as Paint);
  session.remove(session.acts.drawings(2)[2] as Drawing);
  expect(shown()).toEqual([1]);
  undo();
  expect(shown()).toEqual([1, 2, 3]);
  undo();
  expect(shown()).toEqual([1]);
  // Two strokes within a millisecond are still two.
  for (const _ of "12") session.add(stroke, 2);
  undo();
  expect(shown()).toHaveLength(2);
});
