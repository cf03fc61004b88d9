import { findProgram } from "./findProgram";

const names = ["chromium", "chromium-browser", "google-chrome", "google-chrome-stable", "chrome"];

/** The browser for the tests: the one in `CHROMIUM`, one on the PATH, or Chrome where it is usually installed. */
export function findChromium(): { executablePath: string } | { channel: "chrome" } {
  const executablePath = process.env.CHROMIUM ?? findProgram(...names);
  return executablePath ? { executablePath } : { channel: "chrome" };
}
