import { type ChildProcess, spawn } from "node:child_process";
import { once } from "node:events";
import { vi } from "vitest";
import { patience } from "../patience";

/** A program that a test needs. It ends with the tests at the latest. */
export class Program {
  private readonly child: ChildProcess;
  private printed = "";
  private readonly kill = () => this.child.kill();

  constructor(command: string, args: readonly string[], env: NodeJS.ProcessEnv = {}) {
    this.child = spawn(command, args, { env: { ...process.env, ...env }, stdio: ["ignore", "pipe", "pipe"] });
    for (const stream of [this.child.stdout, this.child.stderr]) {
      stream?.on("data", (words) => {
        this.printed += words;
      });
    }
    process.once("exit", this.kill);
  }

  /** Waits until the program prints this. Returns the pattern's first group. */
  async prints(pattern: RegExp): Promise<string> {
    const found = await vi
      .waitUntil(() => pattern.exec(this.printed), { timeout: patience })
      .catch(() => {
        throw new Error(`${this.child.spawnfile} printed only: ${this.printed}`);
      });
    return found[1] ?? "";
  }

  async stop(): Promise<void> {
    process.off("exit", this.kill);
    if (this.child.exitCode !== null || !this.kill()) return;
    await once(this.child, "exit");
  }
}
