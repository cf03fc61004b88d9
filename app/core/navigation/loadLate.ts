import { within } from "../../platform/within";
import { KVToast } from "../KVToast";
import { KVLogger } from "../log/KVLogger";
import { getLocale } from "../texts/KVLocale";

const loading = new Set<() => Promise<unknown>>();

/** In milliseconds. The next tap tries again. */
const patience = 15_000;

/**
 * Loads a part of the app that the first page does without. Gives nothing when that fails, and has told the user; nor
 * while the same function is loading already, so that two quick taps open one page.
 */
export async function loadLate<Part>(load: () => Promise<Part>): Promise<Part | undefined> {
  if (loading.has(load)) return undefined;
  loading.add(load);
  try {
    return await KVToast.whileWaiting(within(patience, load()));
  } catch (error) {
    KVLogger.logError(`A part of the app is not loaded: ${error}`, "KVRouter");
    KVToast.show(getLocale("Sign_bad_network"));
    return undefined;
  } finally {
    loading.delete(load);
  }
}
