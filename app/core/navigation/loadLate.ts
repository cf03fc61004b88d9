import { KVToast } from "../KVToast";
import { KVLogger } from "../log/KVLogger";
import { getLocale } from "../texts/KVLocale";

const loading = new Set<() => Promise<unknown>>();

/**
 * Loads a part of the app that the first page does without. Gives nothing when that fails, and has told the user; nor
 * while the same function is loading already, so that two quick taps open one page.
 */
export async function loadLate<Part>(load: () => Promise<Part>): Promise<Part | undefined> {
  if (loading.has(load)) return undefined;
  loading.add(load);
  try {
    return await KVToast.whileWaiting(load());
  } catch (error) {
    KVLogger.logError(`A part of the app is not loaded: ${error}`, "KVRouter");
    KVToast.show(getLocale("Sign_bad_network"));
    return undefined;
  } finally {
    loading.delete(load);
  }
}
