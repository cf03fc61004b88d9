import { Temporal } from "temporal-polyfill";
import { isZone } from "../../../protocol/ownZone";

let last = { id: "", zone: "" };

/** Browsers that do not know their zone report "Etc/Unknown", which is of no use. The clock's offset replaces it. */
export function deviceZone(): string {
  const id = Temporal.Now.timeZoneId();
  if (id !== last.id) last = { id, zone: isZone(id) ? id : clockOffset() };
  return last.zone;
}

/** Such as "+0800". */
function clockOffset(): string {
  return /GMT([+-]\d{4})/.exec(String(new Date()))?.[1] ?? "UTC";
}
