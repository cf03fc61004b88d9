import { SentryPlugin } from "../bridges/crash/SentryPlugin";
import { KVLogger } from "../core/log/KVLogger";

const tag = "UncaughtError";

/** Logs and reports what nobody caught. Neither can fail, so no error of theirs comes back here. */
export function hearUncaughtErrors(): void {
  // Notices of the browser's own have no error with them.
  window.addEventListener("error", ({ error }) => error && report(error));
  window.addEventListener("unhandledrejection", ({ reason }) => report(reason));
}

function report(error: unknown): void {
  KVLogger.logInfo(`error : ${error}`, tag);
  KVLogger.logInfo(`stackTrace : ${error instanceof Error ? error.stack : ""}`, tag);
  void SentryPlugin.reportError(error);
}
