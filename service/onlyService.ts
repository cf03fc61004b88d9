import { readFileSync, rmSync, writeFileSync } from "node:fs";
import { connect } from "node:net";
import { join } from "node:path";

/** The content of the file that marks a data folder as in use. */
interface Mark {
  pid: number;
  host: string;
  port: number;
  origin: string;
}

const markIn = (dataFolder: string) => join(dataFolder, "running.json");

/** Returns a function that removes the mark. */
export function markAsRunning(dataFolder: string, mark: Omit<Mark, "pid">): () => void {
  const file = markIn(dataFolder);
  writeFileSync(file, JSON.stringify({ pid: process.pid, ...mark }), { mode: 0o600 });
  return () => rmSync(file, { force: true });
}

/**
 * Two services on one data folder would damage each other's data. A killed service leaves its mark behind. Another
 * program may have got its process id or its port since then, but hardly both.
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
    // There is no mark, or only half of one.
    return undefined;
  }
}

function isAlive(pid: number): boolean {
  try {
    return process.kill(pid, 0);
  } catch (error) {
    // The process exists, but belongs to another user.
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
