import { afterEach, expect, test, vi } from "vitest";
import { type MemberConnection, qualityOf, readTotals } from "./connectionStats";
import { Reports } from "./Reports";
import { volumeOf } from "./volumeOf";

afterEach(() => vi.useRealTimers());

test.each([
  ["silence", 0, 0],
  ["a whisper at -55 dB", 10 ** -5.5, 0],
  ["half way, at -32.5 dB", 10 ** -3.25, 50],
  ["a shout at 0 dB", 1, 100],
])("the volume of %s", (_, energy, volume) => {
  expect(volumeOf(energy)).toBe(volume);
});

test.each([
  [0, 0.05, 1],
  [0.03, 0.05, 2],
  [0, 0.5, 3],
  [0.15, 3, 4],
  [0.3, 0.05, 5],
])("a loss of %d and a round trip of %d s give quality %d", (loss, roundTrip, quality) => {
  expect(qualityOf(loss, roundTrip)).toBe(quality);
});

test("the statistics of video and sound are added up, and missing values count as 0", () => {
  const entries = [
    {
      type: "inbound-rtp",
      kind: "audio",
      packetsReceived: 10,
      packetsLost: 1,
      totalAudioEnergy: 2,
      totalSamplesDuration: 4,
    },
    { type: "inbound-rtp", kind: "video", packetsReceived: 30 },
    { type: "remote-inbound-rtp", fractionLost: 0.1 },
    { type: "candidate-pair", nominated: false, currentRoundTripTime: 9 },
    { type: "candidate-pair", nominated: true, currentRoundTripTime: 0.2 },
  ];
  const report = new Map(entries.map((entry, index) => [String(index), entry]));
  const totals = { energy: 2, played: 4, packets: 40, lost: 1, sendLoss: 0.1, roundTrip: 0.2 };
  expect(readTotals(report as unknown as RTCStatsReport)).toEqual(totals);
});

test.each<[MemberConnection["fault"], number, number]>([
  [undefined, 6, 5],
  ["own", 1, 6],
  ["other", 6, 1],
])("if the fault is %j, the other member has quality %d and the user %d", async (fault, other, own) => {
  vi.useFakeTimers();
  const connection = { isConnected: false, ...(fault && { fault }), stats: async () => new Map() };
  const emit = vi.fn();
  const members = new Map([["7", connection]]);
  const reports = new Reports({ members: () => members, isHeard: () => true, ownVolume: () => 0, emit });
  reports.tellQuality();
  await vi.advanceTimersByTimeAsync(10_000);
  reports.stop();
  const told = emit.mock.calls.slice(-2).map(([, { uid, rxQuality }]) => [uid, rxQuality]);
  expect(told).toEqual([
    ["7", other],
    ["0", own],
  ]);
});

test("a member has no network after 5 s without a connection, but not right after a return", async () => {
  vi.useFakeTimers();
  const connection = (isConnected: boolean) => ({ isConnected, stats: async () => new Map() });
  const members = new Map([["7", connection(true)]]);
  const emit = vi.fn();
  const reports = new Reports({ members: () => members, isHeard: () => true, ownVolume: () => 0, emit });
  reports.tellQuality();
  await vi.advanceTimersByTimeAsync(2_000);
  members.delete("7");
  await vi.advanceTimersByTimeAsync(60_000);
  members.set("7", connection(false));
  await vi.advanceTimersByTimeAsync(8_000);
  reports.stop();
  const told = emit.mock.calls.map(([, data]) => data).filter(({ uid }) => uid === "7");
  expect(told.map(({ rxQuality }) => rxQuality)).toEqual([1, 1, 1, 1, 6]);
});

test("the user has no network after 5 s without the service, and has it when the service is back", async () => {
  vi.useFakeTimers();
  const connection = { isConnected: false, fault: "own" as const, stats: async () => new Map() };
  const emit = vi.fn();
  const members = new Map([["7", connection]]);
  const reports = new Reports({ members: () => members, isHeard: () => true, ownVolume: () => 0, emit });
  const own = () => emit.mock.calls.filter(([, { uid }]) => uid === "0").map(([, { rxQuality }]) => rxQuality);
  reports.tellQuality();
  members.clear();
  reports.lose();
  await vi.advanceTimersByTimeAsync(8_000);
  expect(own()).toEqual([2, 2, 2, 6, 6]);

  members.set("7", connection);
  await vi.advanceTimersByTimeAsync(90_000);
  emit.mockClear();
  reports.find();
  await vi.advanceTimersByTimeAsync(4_000);
  reports.stop();
  expect(own()).not.toContain(6);
});
