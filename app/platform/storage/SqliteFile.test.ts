import { expect, test } from "vitest";
import { SqliteFile } from "./SqliteFile";

test("a database comes back from its file as the last whole change left it", async () => {
  const first = await SqliteFile.open("people.db");
  await first.write((run) => {
    run("CREATE TABLE people (id INTEGER PRIMARY KEY, name TEXT)");
    run("INSERT INTO people VALUES (?, ?)", [34359738375, "O'Neil"]);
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
