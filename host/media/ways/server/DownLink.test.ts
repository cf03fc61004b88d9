import { afterEach, expect, test, vi } from "vitest";
import { testSurroundings } from "../testSurroundings";
import type { Surroundings } from "../Way";
import { DownLink } from "./DownLink";

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/** A connection that is up and counts what `report` returns. */
async function openLink(report: () => object[], more: Partial<Surroundings> = {}): Promise<DownLink> {
  class Peer {
    setRemoteDescription = async () => {};
    setLocalDescription = async () => {};
    getTransceivers = () => [];
    getStats = async () => new Map(report().entries());
    close() {}
  }
  vi.stubGlobal("RTCPeerConnection", Peer);
  let name = "";
  const signal = (data: object) => ({ down: name } = data as { down: string });
  const link = new DownLink(testSurroundings({ shows: () => false, signal, ...more }));
  link.begin();
  link.takeOffer(name, "offer");
  link.takePlaces(name, { 0: "7" });
  await vi.waitFor(() => expect(link.ownerOf("0")).toBe("7"));
  return link;
}

test("a member's line that breaks does not count as a poor line of those who see him", async () => {
  let report: object[] = [];
  const link = await openLink(() => report);
  // By call: the packets of each member so far, and how many of the second one's were requested again. He is gone for
  // one call.
  const calls = [
    [100, 100, 0],
    [200, 200, 0],
    [300, 200, 0],
    ...[4, 5, 6, 7, 8, 9].map((call) => [100 * call, 100 * (call - 1), 50 * (call - 3)]),
  ];
  const shares: number[] = [];
  for (const [first, second, missing] of calls) {
    const video = { type: "inbound-rtp", kind: "video" };
    report = [
      { ...video, mid: "0", packetsReceived: first, nackCount: 0 },
      { ...video, mid: "1", packetsReceived: second, nackCount: missing },
    ];
    shares.push(await link.missingSinceLast());
  }
  expect(shares).toEqual([0, 0, 0, 0, 0, 0, 0, 0, 0.25]);
  link.close();
});

test.each([
  ["a full line without any video packets is too slow", 0.45, [0, 1, 1]],
  ["a camera that stands still does not count as a slow line", 0.05, [0, 0, 0]],
])("%s", async (_, currentRoundTripTime, expected) => {
  const report = [
    { type: "inbound-rtp", kind: "video", mid: "0", packetsReceived: 0 },
    { type: "candidate-pair", nominated: true, currentRoundTripTime },
  ];
  const others = new Map([["7", { sends: { audio: true, video: true } }]]);
  const link = await openLink(() => report, { others, shows: () => true });
  const shares: number[] = [];
  for (const _ of expected) shares.push(await link.missingSinceLast());
  expect(shares).toEqual(expected);
  link.close();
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
  const signal = (data: object) => said.push(data as (typeof said)[number]);
  const link = new DownLink(testSurroundings({ shows: () => false, signal }));
  link.begin();
  link.takeOffer(said[0]?.down ?? "", "offer");
  await vi.advanceTimersByTimeAsync(10_000);
  const next = { down: said[1]?.down ?? "" };
  link.takeOffer(next.down, "offer");
  await vi.advanceTimersByTimeAsync(0);
  expect(said.at(-1)).toEqual({ ...next, sdp: "answer" });
  link.close();
});
