import { Temporal } from "temporal-polyfill";

let last = { id: "", zone: "" };

/** Where a browser does not know its zone it says "Etc/Unknown", which nobody can reckon with. Its clock's offset can do. */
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

/** As in "+0800". */
function clockOffset(): string {
  return /GMT([+-]\d{4})/.exec(String(new Date()))?.[1] ?? "UTC";
}
