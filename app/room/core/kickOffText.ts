import { isValueMap } from "../../../protocol/values";
import { signedIn } from "../../core/signedIn";
import { getLocale } from "../../core/texts/KVLocale";
import { TimeUtil } from "../../core/time/TimeUtil";

/** A guest who is barred from joining for a while. */
const barred = 4;

/**
 * What somebody is told who was put out of a meeting; nothing if he needs no telling. A guest's reason may be a record
 * in JSON.
 */
export function kickOffText(reason: string, isHost: boolean): string {
  if (!signedIn.isAnonymous) return isHost ? "" : reason;
  const record = asRecord(reason);
  if (!record) return reason;
  const { rescode, unblocktime } = record;
  if (rescode !== barred || typeof unblocktime !== "number") return "";
  const end = TimeUtil.formatTime(unblocktime, { pattern: "yyyy/MM/dd HH:mm" });
  return getLocale("Fast_join_user_ban_time_reminder", end);
}

function asRecord(text: string) {
  try {
    const record: unknown = JSON.parse(text);
    return isValueMap(record) ? record : undefined;
  } catch {
    return undefined;
  }
}
