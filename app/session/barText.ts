import { tryLater } from "../../protocol/tryLater";
import { getLocale } from "../core/texts/KVLocale";
import { TimeUtil } from "../core/time/TimeUtil";

/** The result code for a device that is blocked for guests for a while. */
const barred = 4;

/** The text for a guest whose device is blocked, with the end of the block, or who must try again later. */
export function barText({ rescode, unblocktime }: { rescode?: unknown; unblocktime?: unknown }): string | undefined {
  if (rescode === tryLater) return getLocale("Server_Try_Later");
  if (rescode !== barred || typeof unblocktime !== "number") return undefined;
  const end = TimeUtil.formatTime(unblocktime, { pattern: "yyyy/MM/dd HH:mm" });
  return getLocale("Fast_join_user_ban_time_reminder", end);
}
