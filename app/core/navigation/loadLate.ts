import { within } from "../../platform/within";
import { KVToast } from "../KVToast";
import { KVLogger } from "../log/KVLogger";
import { getLocale } from "../texts/KVLocale";
import { GlobalStatic } from "./GlobalStatic";

type Load = () => Promise<unknown>;

const loading = new Set<Load>();
let lastWanted: Load | undefined;

/** In milliseconds. The next tap tries again. */
const patience = 15_000;

/**
 * Loads a part of the app that the first page does not need. If that fails, it tells the user and returns undefined. It
 * also returns undefined while the same part is already loading, so that two quick taps open one page.
 *
 * An open room stays usable meanwhile: the user can mute himself, leave, or tap something else. There, only the part
 * that he tapped last is returned, and none after he has left.
 */
export async function loadLate<Part>(load: () => Promise<Part>): Promise<Part | undefined> {
  lastWanted = load;
  if (loading.has(load)) return undefined;
  loading.add(load);
  const room = GlobalStatic.context.find("room");
  try {
    const part = await KVToast.whileWaiting(within(patience, load()), { takesTouches: !room });
    const isOvertaken = room && (lastWanted !== load || !room.isOpen);
    return isOvertaken ? undefined : part;
  } catch (error) {
    KVLogger.logError(`A part of the app is not loaded: ${error}`, "KVRouter");
    KVToast.show(getLocale("Sign_bad_network"));
    return undefined;
  } finally {
    loading.delete(load);
  }
}
