import { createHash } from "node:crypto";
import { cpSync, mkdirSync, mkdtempSync, readFileSync, rmSync, utimesSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import sqlite from "node-sqlite3-wasm";
import { beforeEach, expect, onTestFinished, test } from "vitest";
import { Store } from "./Store";
import { steps } from "./schema";

let folder: string;
let file: string;

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), "kestova-store-"));
  file = join(folder, "kestova.db");
  return () => rmSync(folder, { recursive: true });
});

function writeDatabase(sql: string): void {
  const database = new sqlite.Database(file);
  database.exec(sql);
  database.close();
}

test("an installation of the first version keeps its data and runs a new step once", () => {
  // The first version did not number its database.
  writeDatabase(`${steps[0]}; INSERT INTO seeds VALUES ('account', 'first')`);
  steps.push("ALTER TABLE seeds ADD COLUMN added INTEGER NOT NULL DEFAULT 7");
  onTestFinished(() => void steps.pop());
  for (const _start of ["first", "second"]) {
    const store = new Store(folder);
    expect(store.rows("SELECT * FROM seeds")).toMatchObject([{ kind: "account", key: "first", added: 7 }]);
    store.close();
  }
});

test("the first step is still the one that installations have run", () => {
  const hash = createHash("sha256").update(String(steps[0])).digest("hex");
  expect(hash, "Undo the change of the first tables and add a step").toBe(
    "b7ef4083b3db53e308eb56af2a2bc1e5194350a672be3af343ee9c1808470c9c",
  );
});

test("every step works on tables that hold data", () => {
  const database = new sqlite.Database();
  onTestFinished(() => database.close());
  const samples: Record<string, string> = { TEXT: "'1'", INTEGER: "1", BLOB: "x'01'" };
  for (const step of steps) {
    database.exec(step);
    for (const { name } of database.all("SELECT name FROM sqlite_schema WHERE type = 'table'")) {
      if (database.get(`SELECT 1 FROM ${name}`)) continue;
      const values = database.all(`PRAGMA table_info(${name})`).map(({ type }) => samples[String(type)]);
      database.exec(`INSERT INTO ${name} VALUES (${values.join(", ")})`);
    }
  }
});

test("a process that was killed while writing leaves neither a lock nor half of its work behind", () => {
  const killed = join(folder, "killed");
  const store = new Store(join(folder, "running"));
  const filled = "x".repeat(5000);
  store.together(() => {
    for (let at = 0; at < 1000; at += 1) store.run("INSERT INTO seeds (kind, key) VALUES ('old', ?)", at + filled);
  });
  store.together(() => {
    store.run("UPDATE seeds SET kind = 'new'");
    // More than fits into memory: part of it is in the file already.
    cpSync(join(folder, "running"), killed, { recursive: true });
  });
  store.close();
  const lock = join(killed, "kestova.db.lock");
  utimesSync(lock, 0, 0);

  const next = new Store(killed);
  expect(next.rows("SELECT DISTINCT kind FROM seeds")).toEqual([{ kind: "old" }]);
  // The same with a lock that another process leaves while the store is open.
  next.rows("PRAGMA busy_timeout = 0");
  mkdirSync(lock);
  utimesSync(lock, 0, 0);
  expect(next.run("DELETE FROM seeds")).toBe(1000);
  next.close();
});

test.each([
  ["of a newer version", () => writeDatabase("PRAGMA user_version = 1000"), "newer version of Kestova"],
  ["that is broken", () => writeFileSync(file, "no database ".repeat(100)), "not a database"],
])("a database %s is refused with an error that names its file", (_, write, reason) => {
  write();
  expect(() => new Store(folder)).toThrow(`The database ${file} cannot be used: `);
  expect(() => new Store(folder)).toThrow(reason);
});

test("a damaged part is reported with the name of the file", () => {
  const store = new Store(folder);
  const place = "SELECT rootpage * 4096 AS end FROM sqlite_schema WHERE name = 'meetings'";
  const { end = 0 } = store.row<{ end: number }>(place) ?? {};
  store.close();
  writeFileSync(file, readFileSync(file).fill(7, end - 4096, end));
  const damaged = new Store(folder);
  onTestFinished(() => damaged.close());
  expect(() => damaged.rows("SELECT * FROM meetings")).toThrow(`The database ${file} cannot be used: `);
});
