import type { Temporal } from "temporal-polyfill";
import { deviceZone } from "../../platform/device/deviceZone";
import { KVLocale } from "../texts/KVLocale";
import { TimeUtil } from "./TimeUtil";
import ids from "./timeZones.json";

export interface TimeZone {
  /** As in "Europe/Berlin". */
  id: string;
  /** As `TimeUtil` writes offsets: "(UTC+08:00)". */
  label: string;
  name: string;
}

/** A zone as it is at a moment. In July, Berlin is "(UTC+02:00)" and "Central European Summer Time". */
export function timeZoneAt(moment: Temporal.Instant, id: string): TimeZone {
  return { id, label: TimeUtil.getCurrentZone(moment, id), name: nameAt(moment, id) };
}

/** The zones to choose from, from west to east. The device's own one replaces those that look the same. */
export function timeZonesAt(moment: Temporal.Instant): TimeZone[] {
  const offsetOf = (id: string) => moment.toZonedDateTimeISO(id).offsetNanoseconds;
  const zones = [deviceZone(), ...ids].map((id) => timeZoneAt(moment, id));
  const looks = zones.map(({ label, name }) => label + name);
  return zones
    .filter((_, place) => looks.indexOf(looks[place] as string) === place)
    .sort((a, b) => offsetOf(a.id) - offsetOf(b.id));
}

/** A device that does not know its zone has only an offset, without a name. */
function nameAt(moment: Temporal.Instant, id: string): string {
  if (/^[+-]/.test(id)) return "";
  const format = new Intl.DateTimeFormat(KVLocale.of().isZh ? "zh" : "en", { timeZone: id, timeZoneName: "long" });
  const parts = format.formatToParts(moment.epochMilliseconds);
  return parts.find(({ type }) => type === "timeZoneName")?.value ?? "";
}
