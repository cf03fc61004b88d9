import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { PeerLink } from "./PeerLink";
import type { Signal } from "./Signal";
import { noTracks, testSurroundings } from "./testSurroundings";

type Description = Extract<Signal, { sdp: unknown }>;

/** In another network a connection may recover before the other side has received the offer. */
class ConnectedPeer {
  connectionState = "connected";
  signalingState = "stable";
  localDescription = { type: "offer", sdp: "" };
  onconnectionstatechange = () => {};
  addTransceiver() {}
  getTransceivers = () => [];
  async setLocalDescription() {
    this.signalingState = "have-local-offer";
    setTimeout(() => this.onconnectionstatechange());
  }
  close() {}
}

let offers: Description[];
let link: PeerLink;

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal("RTCPeerConnection", ConnectedPeer);
  offers = [];
  link = new PeerLink(
    "2",
    "1",
    noTracks,
    testSurroundings({ signal: (signal) => "sdp" in signal && offers.push(signal as Description) }),
  );
});

afterEach(() => {
  link.close();
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test.each<[string, () => unknown]>([
  ["as soon as signals get through again", () => link.returned()],
  ["after ten seconds without an answer", () => vi.advanceTimersByTimeAsync(10_000)],
])("a lost offer is made again %s, even if the connection is up", async (_, wait) => {
  link.offer();
  await vi.advanceTimersByTimeAsync(1);
  await wait();
  await vi.advanceTimersByTimeAsync(1);
  expect(offers).toHaveLength(2);
});

test("a member who was also offline, and reconnects later, gets the missed offer", async () => {
  link.returned();
  await vi.advanceTimersByTimeAsync(1);
  link.receive({ gen: "his", sdp: { type: "offer", sdp: "" }, wish: true, back: true });
  await vi.advanceTimersByTimeAsync(1);
  expect(offers).toEqual([offers[0], offers[0]]);
});
