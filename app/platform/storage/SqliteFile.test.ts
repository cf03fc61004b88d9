import { expect, test, vi } from "vitest";
import { files } from "./files";
import { SqliteFile } from "./SqliteFile";

test("a reopened database holds the last complete change", async () => {
  const first = await SqliteFile.open("people.db");
  await first.write((run) => {
    run("CREATE TABLE people (id INTEGER PRIMARY KEY, name TEXT)");
    run("INSERT INTO people VALUES (?, ?)", [
      [34359738375, "O'Neil"],
      [7, "Ann"],
    ]);
  });
  const broken = first.write((run) => {
    run("DELETE FROM people");
    run("INSERT INTO nowhere VALUES (1)");
  });
  await expect(broken).rejects.toThrow("nowhere");
  first.close();

  const again = await SqliteFile.open("people.db");
  expect(again.query("SELECT * FROM people WHERE name = ?", ["O'Neil"])).toEqual([{ id: 34359738375, name: "O'Neil" }]);
  again.close();

  await SqliteFile.remove("people.db");
  const fresh = await SqliteFile.open("people.db");
  expect(fresh.query("SELECT * FROM sqlite_master")).toEqual([]);
});

test("a file that is no database is replaced, with a line in the log", async () => {
  const log = vi.spyOn(console, "error").mockImplementation(() => {});
  await files.write("/databases/broken.db", "no database at all, but long enough to look like one");
  const database = await SqliteFile.open("broken.db");
  await database.write((run) => run("CREATE TABLE people (name TEXT)"));
  database.close();
  expect((await SqliteFile.open("broken.db")).query("SELECT * FROM people")).toEqual([]);
  expect(log).toHaveBeenCalledOnce();
});

test("without storage, a database works in memory until it is closed", async () => {
  vi.spyOn(console, "error").mockImplementation(() => {});
  vi.spyOn(files, "list").mockRejectedValueOnce(new DOMException("Denied", "UnknownError"));
  const database = await SqliteFile.open("shut.db");
  expect(database.query("SELECT 1 AS one")).toEqual([{ one: 1 }]);
  database.close();
});
