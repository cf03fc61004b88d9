import { afterEach, expect, test, vi } from "vitest";
import { noTracks, testSurroundings } from "../testSurroundings";
import { ServerWay } from "./ServerWay";

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test("members are measured again after a connection has closed during a measurement", async () => {
  vi.useFakeTimers();
  // In Firefox, the first one never settles.
  const measurements = [new Promise(() => {}), Promise.resolve(new Map())];
  class Peer {
    addTransceiver() {}
    getTransceivers = () => [];
    async setLocalDescription() {}
    getStats = () => measurements.shift();
    close() {}
  }
  vi.stubGlobal("RTCPeerConnection", Peer);
  const others = new Map([["7", { sends: { audio: true, video: false } }]]);
  const way = new ServerWay("5", noTracks, testSurroundings({ others, shows: () => false }));
  way.begin([]);
  const measure = () => way.connections.get("7")?.stats();
  void measure();
  await vi.advanceTimersByTimeAsync(3_000);
  void measure();
  expect(measurements).toEqual([]);
  way.close();
});
