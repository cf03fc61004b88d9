import { afterEach, expect, test, vi } from "vitest";
import { PeerWay } from "./PeerWay";
import { noTracks, testSurroundings } from "./testSurroundings";

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/** The user's side of a room with one other member, who may be a script. */
function meetOne(signal = vi.fn()) {
  let begun = 0;
  class Peer {
    signalingState = "stable";
    localDescription = { type: "answer", sdp: "" };
    constructor() {
      begun += 1;
    }
    addTransceiver() {}
    getTransceivers = () => [];
    async setRemoteDescription() {}
    async setLocalDescription() {}
    close() {}
  }
  vi.useFakeTimers();
  vi.stubGlobal("RTCPeerConnection", Peer);
  const way = new PeerWay(
    "5",
    noTracks,
    testSurroundings({ signal, others: new Map([["7", { sends: { audio: true, video: true } }]]) }),
  );
  const receive = async (signal: object) => {
    way.receive("7", { wish: true, ...signal });
    await vi.advanceTimersByTimeAsync(0);
  };
  return { way, receive, begun: () => begun };
}

const sdp = { type: "offer", sdp: "" };

test.each([
  ["offers of new connections", { sdp }],
  ["signals of a connection that is unknown here", { back: true }],
])("a script cannot use up the browser's connections with %s, and is heard again later", async (_, signal) => {
  const { way, receive, begun } = meetOne();
  for (let gen = 0; gen < 100; gen += 1) await receive({ ...signal, gen: `his ${gen}` });
  expect(begun()).toBe(30);
  await vi.advanceTimersByTimeAsync(60_000);
  const before = begun();
  await receive({ ...signal, gen: "his next" });
  expect(begun()).toBe(before + 1);
  way.close();
});

test("a script cannot keep this side busy with the repair of one connection", async () => {
  const { way, receive, begun } = meetOne();
  const answer = vi.spyOn(RTCPeerConnection.prototype, "setLocalDescription");
  for (let repair = 0; repair < 100; repair += 1) await receive({ gen: "his", sdp });
  expect([begun(), answer.mock.calls.length]).toEqual([1, 30]);
  way.close();
});

test("a member whose signals break off again and again gets an answer each time", async () => {
  const signal = vi.fn();
  const { way, receive } = meetOne(signal);
  await receive({ gen: "his", sdp });
  signal.mockClear();
  for (let returns = 0; returns < 100; returns += 1) await receive({ gen: "his", back: true });
  expect(signal).toHaveBeenCalledTimes(100);
  way.close();
});
