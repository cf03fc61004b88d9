import { createHmac, randomBytes, randomInt, timingSafeEqual } from "node:crypto";
import { appendFileSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import type { Times } from "../ground/times";
import type { AccountKey } from "../store/accounts";
import { keyText } from "./accountKey";
import { Limit } from "./Limit";

/** What a verification code is for. The app uses the same numbers, but not the last two. */
export const CodeUse = {
  signIn: 1,
  changePassword: 3,
  findPassword: 4,
  binding: 5,
  /** Sent to the phone or address that an account has already, before it gets another one. */
  consent: 6,
} as const;
export type CodeUse = (typeof CodeUse)[keyof typeof CodeUse];

interface Code {
  hash: Buffer;
  /** In milliseconds, by `performance.now()`. */
  sent: number;
  /** The IP addresses of the wrong tries. */
  wrongTries: string[];
  /** The device that has used the code, and when. */
  used?: { device: string; at: number };
}

/** In milliseconds. The answer may be lost, so for this time the same device can use the code again. */
const mayRepeatWithin = 60_000;
/** After so many wrong tries a code has expired: for one address, and for everybody. */
const mostTries = { fromOneAddress: 5, inAll: 10 };
/** Anybody may request codes for any number of accounts. Above this number, the oldest codes are dropped. */
const mostCodes = 10_000;

/**
 * Verification codes of six digits, one for each account and use, stored as hashes. The codes to send are written to
 * the outbox, a file that only its owner can read.
 */
export class Codes {
  private readonly codes = new Map<string, Code>();
  private readonly asked = new Limit(200, 20);
  private readonly key = randomBytes(32);
  private readonly outbox: string;

  constructor(
    dataFolder: string,
    private readonly times: Times,
    /** Limits the wrong tries of one address at all accounts together. */
    private readonly wrongTries: Limit,
  ) {
    this.outbox = join(dataFolder, "outbox.jsonl");
    rmSync(this.outbox, { force: true });
  }

  /** Sends no new code soon after the last one. "under way" means that the caller can still use the last one. */
  send(account: AccountKey, use: CodeUse, address: string): "sent" | "under way" | "too soon" {
    const last = this.codes.get(place(account, use));
    if (last && !last.used && performance.now() < last.sent + this.times.nextCode * 1000) {
      return isWornOut(last, address) ? "too soon" : "under way";
    }
    if (!this.asked.take(address)) return "too soon";
    if (last) this.spend(account, use);
    const [oldest] = this.codes.keys();
    if (oldest && this.codes.size >= mostCodes) this.codes.delete(oldest);
    const digits = String(randomInt(1_000_000)).padStart(6, "0");
    const line = JSON.stringify({ to: keyText(account), use, code: digits });
    appendFileSync(this.outbox, `${line}\n`, { mode: 0o600 });
    this.codes.set(place(account, use), { hash: this.hash(digits), sent: performance.now(), wrongTries: [] });
    return "sent";
  }

  /** Checks without using the code up. A code that was tried too often counts as expired. */
  check(
    account: AccountKey,
    use: CodeUse,
    digits: string,
    address: string,
    device?: string,
  ): "right" | "wrong" | "expired" | "too soon" {
    const code = this.codes.get(place(account, use));
    if (!code || (code.used && !mayRepeat(code.used, device))) return "wrong";
    if (!this.wrongTries.hasLeft(address)) return "too soon";
    if (isWornOut(code, address) || this.isExpired(code)) return "expired";
    if (timingSafeEqual(code.hash, this.hash(digits))) return "right";
    code.wrongTries.push(address);
    this.wrongTries.count(address);
    return "wrong";
  }

  /** Uses the code up. The device, if given, can use it again for a while. */
  spend(account: AccountKey, use: CodeUse, device?: string): void {
    const spent = place(account, use);
    const code = this.codes.get(spent);
    if (code && device) code.used ??= { device, at: performance.now() };
    else this.codes.delete(spent);
    this.writeOutbox(this.lines().filter((line) => placeOfLine(line) !== spent));
  }

  forgetExpired(): void {
    if (this.codes.size === 0) return;
    const live = new Set<string>();
    for (const [where, code] of this.codes) if (!this.isExpired(code)) live.add(where);
    const lines = this.lines();
    const kept = lines.filter((line) => live.has(placeOfLine(line)));
    if (kept.length < lines.length) this.writeOutbox(kept);
    // Expired codes are kept for a while, so that users are told that they have expired.
    for (const [where, { sent }] of this.codes) {
      if (performance.now() > sent + 10 * this.times.code * 1000) this.codes.delete(where);
    }
  }

  private isExpired({ sent }: Code): boolean {
    return performance.now() > sent + this.times.code * 1000;
  }

  private hash(digits: string): Buffer {
    return createHmac("sha256", this.key).update(digits).digest();
  }

  private lines(): string[] {
    try {
      return readFileSync(this.outbox, "utf8").split("\n").filter(Boolean);
    } catch {
      return [];
    }
  }

  private writeOutbox(lines: string[]): void {
    if (lines.length === 0) rmSync(this.outbox, { force: true });
    else writeFileSync(this.outbox, `${lines.join("\n")}\n`, { mode: 0o600 });
  }
}

function mayRepeat({ device, at }: Required<Code>["used"], again: string | undefined): boolean {
  return device === again && performance.now() < at + mayRepeatWithin;
}

function isWornOut({ wrongTries }: Code, address: string): boolean {
  const own = wrongTries.filter((from) => from === address);
  return own.length >= mostTries.fromOneAddress || wrongTries.length >= mostTries.inAll;
}

function place(account: AccountKey, use: CodeUse): string {
  return `${use} ${keyText(account)}`;
}

function placeOfLine(line: string): string {
  const { to, use } = JSON.parse(line);
  return `${use} ${to}`;
}
