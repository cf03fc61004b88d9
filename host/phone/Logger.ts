import { onLifeCycle } from "../../app/platform/lifeCycle";
import { files } from "../../app/platform/storage/files";
import type { ValueMap } from "../../protocol/values";
import type { ChannelSide } from "../ChannelSide";

const folder = "/logs";
const largestFile = 1_000_000;
const mostFiles = 5;
const writeEvery = 1_000;

/**
 * "portixlogger": the log that users can send with feedback. It never reports an error to the app, which would log it
 * again.
 */
export class Logger {
  private waiting = "";
  private timer: ReturnType<typeof setTimeout> | undefined;
  private lastWrite: Promise<void> = Promise.resolve();
  private file: { path: string; size: number } | undefined;

  constructor() {
    onLifeCycle((state) => {
      if (state === "paused" || state === "detached") void this.write();
    });
  }

  readonly side: ChannelSide = {
    debug: (args) => this.add("D", args),
    info: (args) => this.add("I", args),
    error: (args) => this.add("E", args),
    logFiles: async () => {
      await this.write();
      return files.list(folder).catch(() => []);
    },
  };

  /** Adds one line; the host uses it too. Errors also show in the browser's console. */
  add(level: "D" | "I" | "E", { tag = "", msg = "" }: ValueMap): null {
    const line = `${tag ? `[${tag}] ` : ""}${msg}`;
    if (level === "E") console.error(line);
    this.waiting += `${new Date().toISOString()} ${level} ${line}\n`;
    this.timer ??= setTimeout(() => this.write(), writeEvery);
    return null;
  }

  private write(): Promise<void> {
    clearTimeout(this.timer);
    this.timer = undefined;
    this.lastWrite = this.lastWrite.then(() => this.append()).catch((error) => console.error("No log:", error));
    return this.lastWrite;
  }

  private async append(): Promise<void> {
    const lines = this.waiting;
    if (!lines) return;
    this.waiting = "";
    this.file ??= await newestFile();
    if (!this.file || this.file.size > largestFile) {
      // File names sort by time.
      this.file = { path: `${folder}/${new Date().toISOString().replaceAll(/[:.]/g, "-")}.log`, size: 0 };
      const older = await files.list(folder);
      await Promise.all(older.slice(0, 1 - mostFiles).map((path) => files.remove(path)));
    }
    await files.append(this.file.path, lines);
    this.file.size += lines.length;
  }
}

async function newestFile(): Promise<{ path: string; size: number } | undefined> {
  const path = (await files.list(folder)).at(-1);
  return path === undefined ? undefined : { path, size: await files.size(path) };
}
