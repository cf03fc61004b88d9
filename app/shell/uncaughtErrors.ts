import { SentryPlugin } from "../bridges/crash/SentryPlugin";
import { KVLogger } from "../core/log/KVLogger";

const tag = "UncaughtError";

/** Logs and reports uncaught errors. Neither can throw, so there is no endless loop. */
export function hearUncaughtErrors(): void {
  // Some of the browser's own notices come without an error.
  window.addEventListener("error", ({ error }) => error && report(error));
  window.addEventListener("unhandledrejection", ({ reason }) => report(reason));
}

function report(error: unknown): void {
  KVLogger.logInfo(`error : ${error}`, tag);
  KVLogger.logInfo(`stackTrace : ${error instanceof Error ? error.stack : ""}`, tag);
  void SentryPlugin.reportError(error);
}
