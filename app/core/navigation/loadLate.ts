import { KVLogger } from "../KVLogger";
import { KVToast } from "../KVToast";
import { getLocale } from "../texts/KVLocale";

/** Loads a part of the app that the first page does without. Gives nothing, and has told the user, when that fails. */
export async function loadLate<Part>(load: () => Promise<Part>): Promise<Part | undefined> {
  try {
    return await KVToast.whileWaiting(load());
  } catch (error) {
    KVLogger.logError(`A part of the app is not loaded: ${error}`, "KVRouter");
    KVToast.show(getLocale("Sign_bad_network"));
    return undefined;
  }
}
