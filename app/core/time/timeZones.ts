import { KVLocale } from "../texts/KVLocale";

export interface TimeZone {
  /** As `TimeUtil` writes zones: "(UTC+08:00)". */
  label: string;
  name: string;
}

/** The zones that meetings may be scheduled in, from west to east, with their names in the language in use. */
export async function timeZones(): Promise<TimeZone[]> {
  const { default: zones } = await import("./timeZones.json");
  return (KVLocale.of().isZh ? zones.zh : zones.en).map((zone) => {
    const [label = "", name = ""] = zone.split(/(?<=\)) /);
    return { label, name };
  });
}
