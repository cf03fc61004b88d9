import type { Log } from "../ground/log";
import { Limit } from "./Limit";

/** Limits the lines of each caller in a log: a script could fill the disk. */
export function limitCallers(log: Log): Log {
  // In characters: a lesson of 100 members who all draw causes 100,000 a minute.
  const mayWrite = new Limit(1_000_000, 100_000);
  return (line, caller) => {
    if (caller === undefined) return log(line);
    if (!mayWrite.hasLeft(caller)) return;
    mayWrite.count(caller, line.length);
    log(mayWrite.hasLeft(caller) ? line : `${line} (the next lines of this caller are left out)`);
  };
}
