import { Temporal } from "temporal-polyfill";

let last = { id: "", zone: "" };

/** Browsers that do not know their zone report "Etc/Unknown", which is of no use. The clock's offset replaces it. */
export function deviceZone(): string {
  const id = Temporal.Now.timeZoneId();
  if (id !== last.id) last = { id, zone: isZone(id) ? id : clockOffset() };
  return last.zone;
}

function isZone(id: string): boolean {
  try {
    Temporal.Now.zonedDateTimeISO(id);
    return true;
  } catch {
    return false;
  }
}

/** Such as "+0800". */
function clockOffset(): string {
  return /GMT([+-]\d{4})/.exec(String(new Date()))?.[1] ?? "UTC";
}
