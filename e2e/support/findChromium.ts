import { accessSync, constants } from "node:fs";
import { delimiter, join } from "node:path";

const names = ["chromium", "chromium-browser", "google-chrome", "google-chrome-stable", "chrome"];

/** The browser for the tests: the one in `CHROMIUM`, one on the PATH, or Chrome where it is usually installed. */
export function findChromium(): { executablePath: string } | { channel: "chrome" } {
  const executablePath = process.env.CHROMIUM ?? onPath();
  return executablePath ? { executablePath } : { channel: "chrome" };
}

function onPath(): string | undefined {
  const folders = (process.env.PATH ?? "").split(delimiter);
  return folders.flatMap((folder) => names.map((name) => join(folder, name))).find(isProgram);
}

function isProgram(file: string): boolean {
  try {
    accessSync(file, constants.X_OK);
    return true;
  } catch {
    return false;
  }
}
