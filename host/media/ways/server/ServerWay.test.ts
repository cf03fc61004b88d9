import { afterEach, expect, test, vi } from "vitest";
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
  const way = new ServerWay("5", () => ({ audio: null, video: null, limit: {} as never }), {
    iceServers: () => [],
    mixesLayers: () => false,
    online: () => true,
    others: new Map([["7", { sends: { audio: true, video: false } }]]),
    shows: () => false,
    signal() {},
    received() {},
    holdBackVideos() {},
  });
  way.begin([]);
  const measure = () => way.connections.get("7")?.stats();
  void measure();
  await vi.advanceTimersByTimeAsync(3_000);
  void measure();
  expect(measurements).toEqual([]);
  way.close();
});
