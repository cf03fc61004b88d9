import { readdirSync, readFileSync } from "node:fs";
import { basename, join, resolve } from "node:path";

/** Kills the media server of a data folder, as a crash would. With "sh", also the shell that started it. */
export function killMediaServer(dataFolder: string, programs = ["janus"]): void {
  const folder = resolve(dataFolder, "mediaServer");
  for (const id of readdirSync("/proc").filter((name) => /^\d+$/.test(name))) {
    try {
      const [program = "", ...args] = readFileSync(join("/proc", id, "cmdline"), "utf8").split("\0");
      if (programs.includes(basename(program)) && args.includes(folder)) process.kill(Number(id), "SIGKILL");
    } catch {
      // The process has ended meanwhile.
    }
  }
}
