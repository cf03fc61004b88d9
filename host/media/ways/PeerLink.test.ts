import { afterEach, expect, test, vi } from "vitest";
import { PeerLink } from "./PeerLink";

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test.each<[string, (link: PeerLink) => unknown]>([
  ["as soon as signals get through again", (link) => link.returned()],
  ["after ten seconds without an answer", () => vi.advanceTimersByTimeAsync(10_000)],
])("an offer that got lost is made anew %s, also where the connection stands", async (_, wait) => {
  vi.useFakeTimers();
  class Peer {
    connectionState = "connected";
    signalingState = "stable";
    localDescription = { type: "offer", sdp: "" };
    onconnectionstatechange = () => {};
    addTransceiver() {}
    getTransceivers = () => [];
    async setLocalDescription() {
      this.signalingState = "have-local-offer";
      // In another network it finds its way back before the other side has heard of it.
      setTimeout(() => this.onconnectionstatechange());
    }
    close() {}
  }
  vi.stubGlobal("RTCPeerConnection", Peer);
  const offers: object[] = [];
  const link = new PeerLink("2", "1", () => ({ audio: null, video: null, limit: {} as never }), {
    iceServers: () => [],
    online: () => true,
    others: new Map(),
    shows: () => true,
    signal: (signal) => "sdp" in signal && offers.push(signal),
    received() {},
  });
  link.offer();
  await vi.advanceTimersByTimeAsync(1);
  await wait(link);
  await vi.advanceTimersByTimeAsync(1);
  expect(offers).toHaveLength(2);
  link.close();
});
