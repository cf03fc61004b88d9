import fs, { existsSync, mkdirSync, rmSync, statSync, utimesSync } from "node:fs";
import { resolve } from "node:path";
import sqlite from "node-sqlite3-wasm";
import { steps } from "./schema";

/** Names of tables and columns come from our own code, never from a message. */
type Table = "accounts" | "companies" | "companyMembers" | "departments" | "meetings" | "memberships";
type Value = string | number | Uint8Array | null;

/** In milliseconds. An older lock was left behind by a killed process. */
const longestLock = 5000;

class UnusableDatabase extends Error {
  constructor(file: string, cause: Error) {
    super(`The database ${file} cannot be used: ${cause.message}`, { cause });
  }
}

/** The SQLite file of the data folder. Values reach it as bound parameters only. */
export class Store {
  /** Whether the folder had no database yet. */
  readonly isNew: boolean;
  private readonly file: string;
  private readonly database: sqlite.Database;
  /** The folder that exists while a process reads or writes. */
  private readonly lock: string;
  private lockRenewed = 0;

  constructor(readonly folder: string) {
    mkdirSync(folder, { recursive: true, mode: 0o700 });
    this.file = resolve(folder, "kestova.db");
    this.lock = `${this.file}.lock`;
    this.isNew = !existsSync(this.file);
    this.database = new sqlite.Database(this.file);
    try {
      this.prepare();
    } catch (error) {
      this.close();
      throw error instanceof UnusableDatabase ? error : new UnusableDatabase(this.file, error as Error);
    }
  }

  private prepare(): void {
    this.database.exec(`PRAGMA busy_timeout = ${longestLock}`);
    this.takeLeftLock();
    this.reach(() => this.undoHalf());
    this.reach(() => this.database.exec("PRAGMA journal_mode = PERSIST"));
    this.together(() => {
      const version = this.row<{ user_version: number }>("PRAGMA user_version")?.user_version ?? 0;
      if (version > steps.length) throw new Error("it belongs to a newer version of Kestova, so update this one");
      for (const step of steps.slice(version)) this.database.exec(step);
      this.database.exec(`PRAGMA user_version = ${steps.length}`);
    });
  }

  /** Runs work on the database. If a killed process has left a lock, removes it and tries again. */
  private reach<Result>(work: () => Result): Result {
    try {
      return work();
    } catch (error) {
      const { message } = error as Error;
      // Damage shows only when the damaged part is read.
      if (message === "database disk image is malformed") throw new UnusableDatabase(this.file, error as Error);
      if (message !== "database is locked" || !this.takeLeftLock()) throw error;
      this.undoHalf();
      return work();
    }
  }

  /** Shows that a long transaction is alive. */
  private renewLock(): void {
    const now = Date.now();
    if (now - this.lockRenewed < longestLock / 5) return;
    this.lockRenewed = now;
    utimesSync(this.lock, now / 1000, now / 1000);
  }

  private takeLeftLock(): boolean {
    const lock = statSync(this.lock, { throwIfNoEntry: false });
    // The clock may have been set back since then.
    const isLeft = lock !== undefined && Math.abs(Date.now() - lock.mtimeMs) > longestLock;
    if (isLeft) rmSync(this.lock, { recursive: true, force: true });
    return isLeft;
  }

  /**
   * Rolls back the half transaction of a killed process. SQLite does so itself when no other process has a lock. But
   * the library mistakes its own lock for one of another process, so this hides the lock from it.
   */
  private undoHalf(): void {
    const { accessSync } = fs;
    const seeNoLock: typeof accessSync = (path, mode) => {
      if (path === this.lock) throw new Error("Nobody else writes");
      accessSync(path, mode);
    };
    Object.assign(fs, { accessSync: seeNoLock });
    try {
      this.database.get("SELECT count(*) FROM sqlite_schema");
    } finally {
      Object.assign(fs, { accessSync });
    }
  }

  row<Row>(sql: string, ...values: Value[]): Row | undefined {
    return (this.reach(() => this.database.get(sql, values)) as Row | null) ?? undefined;
  }

  rows<Row>(sql: string, ...values: Value[]): Row[] {
    return this.reach(() => this.database.all(sql, values)) as Row[];
  }

  /** Returns how many rows it has changed. */
  run(sql: string, ...values: Value[]): number {
    if (this.database.inTransaction) this.renewLock();
    return this.reach(() => this.database.run(sql, values)).changes;
  }

  insert(table: Table, row: object): void {
    const columns = Object.keys(row);
    const places = columns.map(() => "?").join(", ");
    this.run(`INSERT INTO ${table} (${columns.join(", ")}) VALUES (${places})`, ...Object.values(row));
  }

  /** Inserts many rows of texts at once. One by one, thousands of them would block the service for seconds. */
  insertAll(table: Table, columns: readonly string[], rows: readonly (readonly string[])[]): void {
    const values = columns.map((_, at) => `value ->> ${at}`).join(", ");
    this.run(`INSERT INTO ${table} (${columns.join(", ")}) SELECT ${values} FROM json_each(?)`, JSON.stringify(rows));
  }

  update(table: Table, id: { [column: string]: string }, changes: object): void {
    const settings = Object.keys(changes).map((column) => `${column} = ?`);
    const found = Object.keys(id).map((column) => `${column} = ?`);
    const sql = `UPDATE ${table} SET ${settings.join(", ")} WHERE ${found.join(" AND ")}`;
    this.run(sql, ...Object.values(changes), ...Object.values(id));
  }

  /** Runs the work in one transaction. */
  together<Result>(work: () => Result): Result {
    if (this.database.inTransaction) return work();
    this.reach(() => this.database.exec("BEGIN IMMEDIATE"));
    try {
      const result = work();
      this.database.exec("COMMIT");
      return result;
    } catch (error) {
      if (this.database.inTransaction) this.database.exec("ROLLBACK");
      throw error;
    }
  }

  close(): void {
    this.database.close();
  }
}
