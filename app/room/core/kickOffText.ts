import { isValueMap } from "../../../protocol/values";
import { signedIn } from "../../core/signedIn";
import { barText } from "../../session/barText";

/**
 * What somebody is told who was put out of a meeting; nothing if he needs no telling. A guest's reason may be a record
 * in JSON.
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
