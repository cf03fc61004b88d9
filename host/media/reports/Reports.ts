import type { Emit } from "../RemoteStream";
import {
  fair,
  type MemberConnection,
  noConnection,
  qualityOf,
  readTotals,
  type Totals,
  worst,
} from "./connectionStats";
import { volumeOf } from "./volumeOf";

/** The source of the reports. */
interface Reported {
  /** The connections to the other members. Shared screens have no volume and no network quality of their own. */
  members(): ReadonlyMap<string, MemberConnection>;
  isHeard(uid: string): boolean;
  ownVolume(): number;
  emit: Emit;
}

const qualityInterval = 2_000;
/** In milliseconds. Shorter breaks are not reported. */
const downFor = 5_000;
/** By fault: what a broken connection says of the other member's network, and of the user's own. */
const ofBroken = {
  own: { rxQuality: noConnection, txQuality: noConnection },
  other: { other: noConnection },
  unknown: { other: noConnection, rxQuality: worst, txQuality: worst },
};

/** Reports to the app, at fixed intervals, each member's volume and network quality. */
export class Reports {
  private readonly timers = new Map<string, ReturnType<typeof setInterval>>();
  private readonly sound = new Growth();
  private readonly packets = new Growth();
  /** By connection, not by member: a member who returns starts again. */
  private lastConnected = new WeakMap<MemberConnection, number>();
  /** When the connection to the service was lost. */
  private lostAt: number | undefined;

  constructor(private readonly reported: Reported) {}

  /** The volume of the others. Each list includes all of them: the app keeps the old volume of a missing one. */
  tellVolumes(interval: number): void {
    this.repeat("volumes", interval, async () => {
      const pts = timeStamp();
      const volumes = [...this.reported.members()].map(async ([uid, connection]) => {
        const { energy, played } = await this.sound.of(connection);
        return { uid, volume: this.reported.isHeard(uid) && played > 0 ? volumeOf(energy / played) : 0, pts };
      });
      const speakers = await Promise.all(volumes);
      const totalVolume = Math.max(0, ...speakers.map(({ volume }) => volume));
      this.reported.emit("onPlayVolumeIndication", { speakers, totalVolume });
    });
  }

  tellOwnVolume(interval: number): void {
    this.repeat("own volume", interval, () => {
      const volume = this.reported.ownVolume();
      this.reported.emit("onCaptureVolumeIndication", { totalVolume: volume, cpt: timeStamp(), micVolume: volume });
    });
  }

  tellQuality(): void {
    this.find();
    this.repeat("quality", qualityInterval, async () => {
      const members = [...this.reported.members()].map(([uid, connection]) => this.qualityOf(uid, connection));
      const qualities = await Promise.all(members);
      for (const { uid, other } of qualities)
        this.reported.emit("onNetworkQuality", { uid, txQuality: 0, rxQuality: other });
      this.tellOwnQuality(qualities);
    });
  }

  /** The service cannot be reached. */
  lose(): void {
    this.lostAt ??= performance.now();
  }

  /** The service can be reached. The connections to the members need some seconds to return, too. */
  find(): void {
    this.lostAt = undefined;
    this.lastConnected = new WeakMap();
    this.tellOwnQuality([]);
  }

  stop(): void {
    for (const timer of this.timers.values()) clearInterval(timer);
    this.timers.clear();
  }

  private repeat(name: string, interval: number, tell: () => void): void {
    clearInterval(this.timers.get(name));
    this.timers.set(name, setInterval(tell, interval));
  }

  private async qualityOf(uid: string, connection: MemberConnection) {
    const now = performance.now();
    if (connection.isConnected || !this.lastConnected.has(connection)) this.lastConnected.set(connection, now);
    const down = now - (this.lastConnected.get(connection) ?? now) > downFor;
    const { packets, lost, sendLoss, roundTrip } = await this.packets.of(connection);
    const rxQuality = qualityOf(lost / Math.max(1, packets + lost), roundTrip);
    const measured = { other: rxQuality, rxQuality, txQuality: qualityOf(sendLoss, roundTrip) };
    return { uid, ...measured, ...(down && ofBroken[connection.fault ?? "unknown"]) };
  }

  /** A problem in most connections is the user's own network; a problem in one is the other member's. */
  private tellOwnQuality(members: readonly { txQuality: number; rxQuality: number }[]): void {
    if (this.lostAt !== undefined && performance.now() - this.lostAt > downFor) {
      this.reported.emit("onNetworkQuality", { uid: "0", ...ofBroken.own });
      return;
    }
    const txQuality = middle(members.map((member) => member.txQuality)) ?? fair;
    const rxQuality = middle(members.map((member) => member.rxQuality)) ?? fair;
    this.reported.emit("onNetworkQuality", { uid: "0", txQuality, rxQuality });
  }
}

/** What a connection has counted since the last call. */
class Growth {
  private readonly before = new WeakMap<MemberConnection, Totals>();

  async of(connection: MemberConnection): Promise<Totals> {
    const now = readTotals(await connection.stats());
    const before = this.before.get(connection);
    this.before.set(connection, now);
    // A new connection counts from zero.
    if (!before || before.packets > now.packets) return now;
    const { energy, played, packets, lost } = before;
    return {
      ...now,
      energy: now.energy - energy,
      played: now.played - played,
      packets: now.packets - packets,
      lost: now.lost - lost,
    };
  }
}

function middle(values: number[]): number | undefined {
  return values.sort((a, b) => a - b)[Math.floor((values.length - 1) / 2)];
}

function timeStamp(): number {
  return Math.round(performance.now());
}
