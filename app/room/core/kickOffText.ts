import { isValueMap } from "../../../protocol/values";
import { signedIn } from "../../core/signedIn";
import { barText } from "../../session/barText";

/**
 * The message for a user who was removed from a meeting; empty if he needs none. For a guest, the reason may be JSON.
 */
export function kickOffText(reason: string, isHost: boolean): string {
  if (!signedIn.isAnonymous) return isHost ? "" : reason;
  const record = asRecord(reason);
  return record ? (barText(record) ?? "") : reason;
}

function asRecord(text: string) {
  try {
    const record: unknown = JSON.parse(text);
    return isValueMap(record) ? record : undefined;
  } catch {
    return undefined;
  }
}
