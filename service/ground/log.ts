/** Where the service writes its lines: names, codes and sizes, never what people wrote or keep secret. */
export type Log = (line: string) => void;

export const consoleLog: Log = (line) => console.info(`${new Date().toISOString()} ${line}`);

/** Runs a function whose errors no caller handles. An error is logged, and the service goes on. */
export function runAlone(log: Log, run: () => void): void {
  try {
    run();
  } catch (error) {
    log(`failed: ${error instanceof Error ? error.stack : error}`);
  }
}
