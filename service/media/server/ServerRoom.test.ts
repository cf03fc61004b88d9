import { setTimeout as pause } from "node:timers/promises";
import { expect, test } from "vitest";
import type { EventFrame } from "../../../protocol/frames";
import type { FromMediaServer } from "../../../protocol/mediaServer";
import type { Room } from "../../rooms/Room";
import type { JanusLink } from "./JanusLink";
import { ServerRoom } from "./ServerRoom";

/** A room on a media server that takes a moment for everything. It counts the open connections of browsers. */
function roomOnFakeServer(members = new Map()) {
  const requests: { request?: string; streams?: { feed: string }[]; open?: number }[] = [];
  const count = { open: 0, most: 0, ever: 0 };
  /** Tell that a browser has reached the server, or has gone. */
  const ups: ((isUp: boolean) => void)[] = [];
  const attach = async (onUp = () => {}) => {
    ups.push(onUp);
    await pause(1);
    count.open += 1;
    count.ever += 1;
    count.most = Math.max(count.most, count.open);
    return {
      async say(body: (typeof requests)[number]) {
        const { open } = count;
        await pause(1);
        requests.push({ ...body, open });
        return { data: { participants: [{ id: "nobody", dummy: true }] } };
      },
      async detach() {
        await pause(1);
        count.open -= 1;
      },
    };
  };
  const link = { attach } as unknown as JanusLink;
  const server = { mixesLayers: false, connect: async () => link, forget() {}, tellNoPort() {} };
  const room = new ServerRoom({ number: "1", members } as unknown as Room, () => {}, server);
  return { room, requests, count, ups };
}

test.each([
  ["sends", (name: string) => ({ up: name, sdp: "an offer" })],
  ["receives", (name: string) => ({ down: name })],
])("a script that %s on a thousand new connections has only one open at a time", async (_, signal) => {
  const { room, count } = roomOnFakeServer();
  for (let name = 0; name < 1000; name += 1) {
    if (name % 100 === 0) await pause(5);
    room.receive("7", signal(String(name)));
  }
  room.close();
  await expect.poll(() => count.open).toBe(0);
  // The room has one of its own.
  expect(count.most).toBe(2);
  expect(count.ever).toBeGreaterThan(2);
});

test("a room is destroyed only when its connections have gone, as Janus would crash", async () => {
  const { room, requests } = roomOnFakeServer();
  for (const uid of ["7", "8"]) room.receive(uid, { down: "first" });
  await expect.poll(() => requests.filter(({ request }) => request === "join").length).toBe(2);
  room.receive("9", { down: "still opening" });
  room.close();
  await expect.poll(() => requests.at(-1)?.request).toBe("destroy");
  // The room has one of its own.
  expect(requests.at(-1)?.open).toBe(1);
});

test("a member who is the first to receive asks for places of a member who exists", async () => {
  const { room, requests } = roomOnFakeServer();
  room.receive("7", { down: "first" });
  await expect.poll(() => requests.find(({ request }) => request === "join")).toBeDefined();
  const feeds = requests.flatMap(({ streams = [] }) => streams.map(({ feed }) => feed));
  expect(new Set(feeds)).toEqual(new Set(["nobody"]));
});

test("a browser that asks for the connection that it was offered with its join keeps it", async () => {
  const { room, requests, count } = roomOnFakeServer();
  room.receive("7", { down: "first" });
  await expect.poll(() => requests.some(({ request }) => request === "join")).toBe(true);
  room.receive("7", { down: "first" });
  await pause(20);
  // The room has one of its own.
  expect(count.ever).toBe(2);
});

test("a browser whose connection the server has hung up makes a new one instead of repairing it", async () => {
  const told: FromMediaServer[] = [];
  const connection = { send: (event: EventFrame) => told.push((event.d.broadcastData as { data: never }).data) };
  const { room, ups } = roomOnFakeServer(new Map([["7", { uid: "7", rights: 255, streams: new Map(), connection }]]));
  const offer = { up: "first", sdp: "an offer" };
  const isAnswered = () => told.some((data) => "up" in data);
  room.receive("7", offer);
  await expect.poll(isAnswered).toBe(true);
  for (const onUp of ups) onUp(true);
  told.length = 0;
  room.receive("7", offer);
  await expect.poll(isAnswered).toBe(true);
  for (const onUp of ups) onUp(false);
  told.length = 0;
  room.receive("7", offer);
  await expect.poll(() => told).toEqual([{ lost: "up" }]);
});

test("who comes in gets no stream of a browser that has gone: the server would refuse him all others, too", async () => {
  const speaker = { uid: "7", rights: 255, streams: new Map([["7", { audio: true }]]) };
  const { room, requests, ups } = roomOnFakeServer(new Map([["7", speaker]]));
  room.receive("7", { up: "first", sdp: "an offer" });
  await expect.poll(() => requests.find(({ request }) => request === "publish")).toBeDefined();
  for (const onUp of ups) onUp(true);
  for (const onUp of ups) onUp(false);
  room.receive("8", { down: "first" });
  await expect.poll(() => requests.filter(({ request }) => request === "join").length).toBe(2);
  ups.at(-1)?.(true);
  await pause(20);
  expect(requests.flatMap(({ streams = [] }) => streams.map(({ feed }) => feed))).not.toContain("7");
});
