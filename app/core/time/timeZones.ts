import { deviceZone } from "../../platform/device/deviceZone";
import { KVLocale } from "../texts/KVLocale";
import { TimeUtil } from "./TimeUtil";

export interface TimeZone {
  /** As in "Europe/Berlin". */
  id: string;
  /** As `TimeUtil` writes offsets: "(UTC+08:00)". */
  label: string;
  name: string;
}

/** The zones that meetings may be scheduled in, from west to east, with their names in the language in use. */
export async function timeZones(): Promise<TimeZone[]> {
  const { default: zones } = await import("./timeZones.json");
  const lines = KVLocale.of().isZh ? zones.zh : zones.en;
  const labelLength = "(UTC+08:00)".length;
  return lines.map((line, index) => ({
    id: zones.ids[index] ?? "",
    label: line.slice(0, labelLength),
    name: line.slice(labelLength + 1),
  }));
}

/** The device's zone with its present offset and name, as in "(UTC+02:00)" and "Central European Summer Time". */
export function deviceTimeZone(): TimeZone {
  const format = new Intl.DateTimeFormat(KVLocale.of().isZh ? "zh" : "en", { timeZoneName: "long" });
  const name = format.formatToParts(Date.now()).find(({ type }) => type === "timeZoneName")?.value ?? "";
  return { id: deviceZone(), label: TimeUtil.getCurrentZone(), name };
}
