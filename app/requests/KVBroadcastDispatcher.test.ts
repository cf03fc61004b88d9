import { create, type DescMessage, type MessageInitShape, toBinary } from "@bufbuild/protobuf";
import { beforeEach, expect, test, vi } from "vitest";
import {
  VmtgMtgmgrLayoutSchema,
  VmtgMtgmgrMeetingLockSchema,
  WhiteBoardGoPageNotifySchema,
} from "../../protocol/generated/broadcast_pb";
import { KVConfig } from "../core/KVConfig";
import { connectHost } from "../platform/channels/channels";
import { recordingHost } from "../platform/channels/recordingHost";
import { KVBroadcastDispatcher } from "./KVBroadcastDispatcher";

let host = recordingHost();

beforeEach(() => {
  const done = { mResCode: 0 };
  host = recordingHost({
    portix_service: { subscribeBroadcastWithParameters: done, unsubscribeBroadcastWithParameters: done },
    portixlogger: { info: null, error: null },
  });
  connectHost(host);
});

async function push(name: string, data: unknown): Promise<void> {
  const broadcastData = { function: name, data };
  host.emit("portix_service_event", { broadcastName: "portix_service_broad_pushdata", broadcastData });
  await host.settle();
}

function pushMessage<Message extends DescMessage>(message: Message, fields: MessageInitShape<Message>): Promise<void> {
  return push(message.name, toBinary(message, create(message, fields)));
}

const logged = () => host.calls.filter(({ channel }) => channel === "portixlogger").map(({ args }) => args);

test("a room subscribes to its group, and each push calls its own listener method", async () => {
  const room = { onMeetingLock: vi.fn(), onLayoutChange: vi.fn() };
  const whiteBoard = { onWBGoPageNotify: vi.fn() };
  const stop = KVBroadcastDispatcher.startReceive("42", room, whiteBoard);
  await pushMessage(VmtgMtgmgrMeetingLockSchema, { meetingid: "42", opertype: 1 });
  await pushMessage(VmtgMtgmgrLayoutSchema, { memberlist: ["123456789012345678", "7"] });
  await pushMessage(WhiteBoardGoPageNotifySchema, { sessionId: "9", pageId: 3n });
  expect(room.onMeetingLock).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ meetingid: "42", opertype: 1 }));
  expect(room.onLayoutChange.mock.lastCall?.[0].memberlist).toEqual(["123456789012345678", "7"]);
  expect(whiteBoard.onWBGoPageNotify.mock.lastCall?.[0].pageId).toBe(3n);

  stop();
  await pushMessage(VmtgMtgmgrMeetingLockSchema, { meetingid: "42", opertype: 0 });
  expect(room.onMeetingLock).toHaveBeenCalledTimes(1);
  const groups = { mUserGrps: [{ mGrpType: Number(KVConfig.getBroadcastType()), mGrpId: 42 }] };
  expect(host.calls.filter(({ channel }) => channel === "portix_service").map(({ args }) => args)).toEqual([
    groups,
    groups,
  ]);
});

test("an unreadable push is logged and ignored, and the next one arrives", async () => {
  const room = { onMeetingLock: vi.fn() };
  KVBroadcastDispatcher.startReceive("42", room);
  await host.settle();
  host.calls.length = 0;
  await push("257104", new Uint8Array());
  expect(logged()).toEqual([]);
  await push("toString", new Uint8Array());
  expect(logged()).toEqual([{ tag: "TBroadCast", msg: "fuctionName : toString" }]);
  await push(VmtgMtgmgrMeetingLockSchema.name, new Uint8Array([255, 255]));
  await push(VmtgMtgmgrMeetingLockSchema.name, "no bytes");
  expect(host.calls.filter(({ method }) => method === "error")).toHaveLength(2);
  await pushMessage(VmtgMtgmgrMeetingLockSchema, {});
  expect(room.onMeetingLock).toHaveBeenCalledTimes(1);
});

test("a room that opens before the last one has closed keeps its pushes", async () => {
  const second = { onMeetingLock: vi.fn() };
  const endFirst = KVBroadcastDispatcher.startReceive("41");
  KVBroadcastDispatcher.startReceive("42", second);
  endFirst();
  await pushMessage(VmtgMtgmgrMeetingLockSchema, {});
  expect(second.onMeetingLock).toHaveBeenCalledTimes(1);
});

test("a failed subscription is retried until the room closes", async () => {
  vi.useFakeTimers({ toFake: ["setTimeout"] });
  const outcomes = [{ error: "lost" }, { error: "lost" }, { mResCode: 0 }];
  const subscribe = vi.fn(() => outcomes.shift());
  connectHost(recordingHost({ portix_service: { subscribeBroadcastWithParameters: subscribe } }));
  KVBroadcastDispatcher.startReceive("42");
  for (let tries = 0; tries < 4; tries += 1) {
    await host.settle();
    vi.runAllTimers();
  }
  vi.useRealTimers();
  expect(subscribe).toHaveBeenCalledTimes(3);
});
