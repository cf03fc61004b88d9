/**
 * Where the service writes its lines: names, codes and sizes, never what people wrote or keep secret. Lines that a
 * script could cause again and again name its network or its user: there is a limit for each.
 */
export type Log = (line: string, caller?: string) => void;

export const consoleLog: Log = (line) => console.info(`${new Date().toISOString()} ${line}`);

/** Logs an error that no caller handles. The service goes on. */
export function logFailure(log: Log, error: unknown): void {
  log(`failed: ${error instanceof Error ? error.stack : error}`);
}

/** Runs a function whose errors no caller handles. */
export function runAlone(log: Log, run: () => void): void {
  try {
    run();
  } catch (error) {
    logFailure(log, error);
  }
}

/** One request that fails in a way nobody thought of must not end all meetings. */
export function outliveFailures(): void {
  // Rejected promises come here, too.
  process.on("uncaughtException", (error) => logFailure(consoleLog, error));
  // The program that reads the log may end first. Each line then fails, and would be followed by a line about that.
  process.stdout.on("error", () => {});
}
