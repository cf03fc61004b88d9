import { Portixlogger } from "../../bridges/Portixlogger";
import { throwLater } from "../../platform/throwLater";

/** The app's log. Its files are sent with feedback, so never log secrets, chat texts, titles or phone numbers. */
export const KVLogger = {
  logInfo: (message: string, tag = "") => Portixlogger.info(tag, message),
  logError: (message: string, tag = "") => Portixlogger.error(tag, message),
  logDebug: (message: string, tag = "") => Portixlogger.debug(tag, message),
};

/** Names of errors that are no programming errors: the server, phone or network failed, or the work was cancelled. */
const expected = ["PortixServiceError", "PlatformError", "MissingMethodError", "KVHTTPError", "AbortError"];

/** For promises without an await: logs a failure. A programming error is also reported as uncaught. */
export function unawaited(work: Promise<unknown>, tag: string): void {
  work.catch((error) => {
    KVLogger.logError(String(error), tag);
    if (!expected.includes(error?.name)) throwLater(error);
  });
}

/** Logs how long something took since `start`, a value of `performance.now()`. */
export function printCostTime(start: number, label: string): void {
  KVLogger.logInfo(`${label} : ${Math.trunc(performance.now() - start)} ms`, "TCost");
}

/** The folder of the log files, such as "/data/logs/". Empty if there are none. */
export async function getLogPath(): Promise<string> {
  const [first = ""] = await Portixlogger.logFiles();
  return first.slice(0, first.lastIndexOf("/") + 1);
}
