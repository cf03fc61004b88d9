import { readFileSync, rmSync, writeFileSync } from "node:fs";
import { connect } from "node:net";
import { join } from "node:path";

/** What a service leaves in its data folder while it runs. */
interface Mark {
  pid: number;
  host: string;
  port: number;
  origin: string;
}

const markIn = (dataFolder: string) => join(dataFolder, "running.json");

/** The answer takes the mark away. */
export function markAsRunning(dataFolder: string, mark: Omit<Mark, "pid">): () => void {
  const file = markIn(dataFolder);
  writeFileSync(file, JSON.stringify({ pid: process.pid, ...mark }), { mode: 0o600 });
  return () => rmSync(file, { force: true });
}

/**
 * Two services on one data folder would undo each other's work. One that was killed leaves its mark behind, and another
 * program may have its process id or its port by now, but hardly both.
 */
export async function refuseSecondService(dataFolder: string): Promise<void> {
  const mark = readMark(dataFolder);
  if (mark && isAlive(mark.pid) && (await isListening(mark))) {
    throw new Error(`it is already running on ${mark.origin}`);
  }
}

function readMark(dataFolder: string): Mark | undefined {
  try {
    return JSON.parse(readFileSync(markIn(dataFolder), "utf8"));
  } catch {
    // None, or half of one.
    return undefined;
  }
}

function isAlive(pid: number): boolean {
  try {
    return process.kill(pid, 0);
  } catch (error) {
    // Somebody else's.
    return (error as NodeJS.ErrnoException).code === "EPERM";
  }
}

function isListening({ host, port }: Mark): Promise<boolean> {
  return new Promise((resolve) => {
    const socket = connect({ host, port, timeout: 1000 });
    const end = (isThere: boolean) => () => {
      socket.destroy();
      resolve(isThere);
    };
    socket.once("connect", end(true)).once("error", end(false)).once("timeout", end(false));
  });
}
