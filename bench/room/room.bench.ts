/*
 * Measures the service itself with 500 connections, without a browser. The first test fills one
 * room, compares the cost of late and early joins, then times a push to all seats against a plain
 * WebSocket server that sends the same push to as many clients. The second compares the memory
 * that an idle connection takes in the service and in that plain server. Both tests share one
 * service, and the filled room stays connected while memory is measured, which both readings of a
 * difference contain alike.
 */
import type { AddressInfo } from "node:net";
import { setFlagsFromString } from "node:v8";
import { runInNewContext } from "node:vm";
import { create, toBinary } from "@bufbuild/protobuf";
import { afterAll, beforeAll, test } from "vitest";
import { WebSocketServer } from "ws";
import { startTestService } from "../../e2e/support/testService";
import { encodeFrame } from "../../protocol/frames";
import { VmtgMtgmgrMeetingOperateMediaInviteNotifySchema as NotifySchema } from "../../protocol/generated/broadcast_pb";
import { OperateMediaInviteReqSchema } from "../../protocol/generated/meeting_pb";
import type { RunningService } from "../../service/startService";
import { middle, report } from "../measure";
import { fillRoom } from "../support/roomOf";
import { type Clients, startClients } from "../support/startClients";

const seats = 500;
let service: RunningService;
let clients: Clients;

beforeAll(async () => {
  // The limits are raised to the number of seats, so that all 500 members can enter and send.
  service = await startTestService({ maxMembers: seats, maxAudio: seats, maxVideo: seats });
  clients = startClients();
});

afterAll(async () => {
  // The clients go first, so that the service has no open connections from them when it stops.
  clients.end();
  await service.stop();
});

/** A server that only sends the same bytes to all clients, and a short answer to the sender. */
async function bareBroadcast(bytes: Buffer): Promise<{ address: string; server: WebSocketServer }> {
  // Port 0 lets the system choose a free one, so the address is known only after the server
  // listens.
  const server = new WebSocketServer({ port: 0, host: "localhost" });
  server.on("connection", (socket) => {
    socket.on("message", () => {
      socket.send("{}");
      // Without this option a `Buffer` would go out as a binary frame; here it is text.
      for (const client of server.clients) client.send(bytes, { binary: false });
    });
  });
  await new Promise((resolve) => server.once("listening", resolve));
  return { address: `ws://localhost:${(server.address() as AddressInfo).port}`, server };
}

test("joins of one room, and a push to all of it", async () => {
  const { room, joins, lastUid } = await fillRoom(service, clients, seats);
  const perEvent = (from: number) =>
    middle(joins.slice(from, from + 100).map((time, index) => time / (from + index + 1)));
  report("Event of a join, last hundred against second", {
    ours: perEvent(seats - 100),
    baseline: perEvent(100),
    unit: "ms",
    aim: 1.5,
  });

  // These values fill both the request and the push for the plain server, so that the two carry
  // the same content.
  const answer = { uid: lastUid, meetingid: room, inviteType: 0, operateType: 0 };
  const mRequestData = toBinary(OperateMediaInviteReqSchema, create(OperateMediaInviteReqSchema, answer));
  const a = { mFunctionName: "vmtgMtgmgrOperateMediaInvite", mRequestData };
  const call = encodeFrame({ id: 1, ch: "portix_service", m: "sendRequestWithParameters", a });
  const push = { uid: 0, groupType: 1, groupId: Number(room), server: "kestova_meeting", function: NotifySchema.name };
  const data = toBinary(NotifySchema, create(NotifySchema, { ...answer, member: lastUid }));
  const d = { broadcastName: "portix_service_broad_pushdata", broadcastData: { ...push, prototype: "protobuf", data } };
  // Encoded once for all rounds: the plain server does no work on it beyond sending.
  const bare = await bareBroadcast(Buffer.from(encodeFrame({ n: 1000, ch: "portix_service_event", d })));
  const others = startClients();
  await others.open({ address: bare.address, origin: bare.address, count: seats });

  // The last client asks, and 501 frames have to come: one answer, and one push for each of the
  // 500 seats. The same order fits both servers.
  const order = { from: seats - 1, frame: call, expected: seats + 1 };
  const ours: number[] = [];
  const baseline: number[] = [];
  for (let round = 0; round < 110; round += 1) {
    // One after the other, so that the two broadcasts never overlap.
    const times = [await clients.send(order), await others.send(order)] as const;
    // The first rounds are a warm-up.
    if (round < 10) continue;
    ours.push(times[0]);
    baseline.push(times[1]);
  }
  others.end();
  bare.server.close();
  report(`Push to ${seats} seats`, { ours: middle(ours), baseline: middle(baseline), unit: "ms", aim: 1.5 });
});

test("memory of an idle connection", async () => {
  // The running context has no `gc`, since the flag is set after the start; a new context gets it
  // as a global.
  setFlagsFromString("--expose-gc");
  const collect = runInNewContext("gc") as () => void;
  const used = async () => {
    // Repeated with pauses, because objects released by callbacks after one collection are freed
    // only by the next.
    for (let round = 0; round < 3; round += 1) {
      await new Promise((resolve) => setTimeout(resolve, 100));
      collect();
    }
    const { heapUsed, external } = process.memoryUsage();
    // Buffers lie outside the heap, so the heap alone would miss part of what a connection holds.
    return heapUsed + external;
  };
  const count = 400;
  const perConnection = async (address: string, origin: string) => {
    const idle = startClients();
    // The first 100 connections take the one-time costs, such as structures created on first use,
    // before the first reading.
    await idle.open({ address, origin, count: 100 });
    const before = await used();
    await idle.open({ address, origin, count });
    const after = await used();
    idle.end();
    // Only the 400 later connections count: a growth of 4,000,000 bytes would be 10 kB for each.
    return (after - before) / count / 1000;
  };
  const bare = await bareBroadcast(Buffer.from("{}"));
  const baseline = await perConnection(bare.address, bare.address);
  // Closed before the service is measured, so that the two measurements stay apart.
  bare.server.close();
  const ours = await perConnection(`${service.appOrigin.replace("http", "ws")}/ws`, service.appOrigin);
  report("Memory of an idle connection", { ours, baseline, unit: "kB", aim: 2 });
});
