import { PortixTallyo } from "../../bridges/PortixTallyo";
import { KVLogger } from "../log/KVLogger";
import { LocalStorage } from "../preferences/LocalStorage";

/** A number that the analytics get as a number. They count everything else by its text. */
export class Unchanged {
  constructor(readonly value: number) {}
}

/** What a report tells, by its keys. What is undefined is left out. */
type Told = Record<string, string | number | boolean | Unchanged | null | undefined>;

/** The uid of the first report stands in all later ones, whoever signs in or out. */
let loginUid: string | undefined;

export const KVReporter = {
  /** Nobody waits for a report, and a failed one disturbs nobody. The log names it: it tells what the user did last. */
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

/** The report of one event: its id and label, and what it tells of its arguments. */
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
