/** The connection to another member. */
export interface MemberConnection {
  readonly isConnected: boolean;
  /** Whose line is down if the connection is. Between two browsers this is unknown. */
  readonly fault?: "own" | "other";
  stats(): Promise<RTCStatsReport>;
}

/** What a connection has counted so far. The difference of two readings shows what happened in between. */
export interface Totals {
  /** Energy of the played sound, and its length in seconds. */
  energy: number;
  played: number;
  packets: number;
  lost: number;
  /** Current values: the share of our packets that get lost, and the round trip in seconds. */
  sendLoss: number;
  roundTrip: number;
}

export function readTotals(report: RTCStatsReport): Totals {
  const totals: Totals = { energy: 0, played: 0, packets: 0, lost: 0, sendLoss: 0, roundTrip: 0 };
  for (const entry of report.values()) {
    if (entry.type === "inbound-rtp") {
      totals.packets += entry.packetsReceived ?? 0;
      totals.lost += entry.packetsLost ?? 0;
      totals.energy += entry.totalAudioEnergy ?? 0;
      totals.played += entry.totalSamplesDuration ?? 0;
    } else if (entry.type === "remote-inbound-rtp") {
      totals.sendLoss = Math.max(totals.sendLoss, entry.fractionLost ?? 0);
    } else if (entry.type === "candidate-pair" && entry.nominated) {
      totals.roundTrip = entry.currentRoundTripTime ?? totals.roundTrip;
    }
  }
  return totals;
}

/** The app's quality levels, from 1 (excellent) to 6 (no connection). */
export const noConnection = 6;
export const worst = 5;
export const fair = 2;

const levels = [
  { loss: 0.02, roundTrip: 0.2 },
  { loss: 0.05, roundTrip: 0.4 },
  { loss: 0.1, roundTrip: 0.8 },
  { loss: 0.2, roundTrip: Number.POSITIVE_INFINITY },
];

export function qualityOf(loss: number, roundTrip: number): number {
  const level = levels.findIndex((limit) => loss < limit.loss && roundTrip < limit.roundTrip);
  return level < 0 ? worst : level + 1;
}
