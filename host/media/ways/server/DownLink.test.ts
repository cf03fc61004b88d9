import { afterEach, expect, test, vi } from "vitest";
import { DownLink } from "./DownLink";

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test("a connection that closes while it is being set up does not block the next one", async () => {
  vi.useFakeTimers();
  // Promises of a closed connection never settle.
  const takings = [new Promise<void>(() => {}), Promise.resolve()];
  class Peer {
    localDescription = { sdp: "answer" };
    setRemoteDescription = () => takings.shift();
    async setLocalDescription() {}
    getTransceivers = () => [];
    close() {}
  }
  vi.stubGlobal("RTCPeerConnection", Peer);
  const said: { down: string; sdp?: string }[] = [];
  const link = new DownLink({
    iceServers: () => [],
    online: () => true,
    others: new Map(),
    shows: () => false,
    signal: (data) => said.push(data as (typeof said)[number]),
    received() {},
    holdBackVideos() {},
  });
  link.begin();
  link.takeOffer(said[0]?.down ?? "", "offer");
  await vi.advanceTimersByTimeAsync(10_000);
  const next = { down: said[1]?.down ?? "" };
  link.takeOffer(next.down, "offer");
  await vi.advanceTimersByTimeAsync(0);
  expect(said.at(-1)).toEqual({ ...next, sdp: "answer" });
  link.close();
});
