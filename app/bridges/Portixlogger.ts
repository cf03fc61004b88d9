import { methodChannel } from "../platform/channels/channels";
import { asText, listOf } from "./wire/readers";

const logger = methodChannel("portixlogger");

/** Writes the log files on the phone. Callers do not wait, and a line that cannot be written is ignored. */
export const Portixlogger = {
  debug: (tag: string, message: string, extra?: unknown) => write("debug", tag, message, extra),
  info: (tag: string, message: string, extra?: unknown) => write("info", tag, message, extra),
  error: (tag: string, message: string, extra?: unknown) => write("error", tag, message, extra),

  /** The full paths of the log files, all in one folder. */
  async logFiles(): Promise<string[]> {
    return listOf(asText)(await logger.invoke("logFiles"));
  },
};

function write(level: "debug" | "info" | "error", tag: string, message: string, extra: unknown): void {
  const msg = extra === undefined ? message : `${message} ${extra}`;
  // Reporting the failure would write another line, which fails as well.
  logger.invoke(level, { tag, msg }).catch(() => {});
}
