import { PortixTallyo } from "../../bridges/PortixTallyo";
import { KVLogger } from "../log/KVLogger";
import { LocalStorage } from "../preferences/LocalStorage";

/** A number that is sent as a number. All other values are sent as texts. */
export class Unchanged {
  constructor(readonly value: number) {}
}

/** The properties of a report. Undefined ones are left out. */
type Told = Record<string, string | number | boolean | Unchanged | null | undefined>;

/** The uid of the first report. All later ones use it, even after another user has signed in. */
let loginUid: string | undefined;

export const KVReporter = {
  /** Needs no await and never rejects. The event is logged, too, to show what the user did last. */
  async report(eid: string, label: string, told: Told | Promise<Told> = {}): Promise<void> {
    KVLogger.logInfo(`${eid}/${label}`, "KVReporter");
    try {
      const property = inTexts(await told);
      loginUid ??= String((await LocalStorage.getInt("kLastLoginedUidKey")) ?? 0);
      await PortixTallyo.reportTimesEvent({ uid: loginUid, eid, label, property });
    } catch (error) {
      KVLogger.logError(`The event ${eid}/${label} was not reported: ${error}`, "KVReporter");
    }
  },
};

/** Defines the report of one event, from its id and label. `tell` turns the arguments into properties. */
export function event<Args extends unknown[]>(
  name: `${number}/${number}`,
  tell?: (...args: Args) => Told | Promise<Told>,
): (...args: Args) => Promise<void> {
  const [eid, label] = name.split("/") as [string, string];
  return (...args) => KVReporter.report(eid, label, tell?.(...args));
}

function inTexts(told: Told): Record<string, string | number> {
  const given = Object.entries(told).filter(([, value]) => value !== undefined);
  return Object.fromEntries(given.map(([key, value]) => [key, inText(value)]));
}

function inText(value: Told[string]): string | number {
  if (value instanceof Unchanged) return value.value;
  return String(typeof value === "boolean" ? Number(value) : value);
}
