import { KVLocale } from "../texts/KVLocale";

interface TimeZone {
  /** As `TimeUtil` writes zones: "(UTC+08:00)". */
  label: string;
  name: string;
}

/** The zones that meetings may be scheduled in, from west to east, with their names in the language in use. */
export async function timeZones(): Promise<TimeZone[]> {
  const { default: zones } = await import("./timeZones.json");
  const lines = KVLocale.of().isZh ? zones.zh : zones.en;
  const labelLength = "(UTC+08:00)".length;
  return lines.map((line) => ({ label: line.slice(0, labelLength), name: line.slice(labelLength + 1) }));
}
