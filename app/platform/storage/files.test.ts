import { expect, test } from "vitest";
import { files } from "./files";

test("a folder consists of the files under it", async () => {
  await files.write("/temp/a.txt", "héllo");
  await files.write("/temp/deep/b.bin", Uint8Array.of(1, 2, 3));
  await files.write("/temporary", "another name");
  expect(await files.readText("/temp/a.txt")).toBe("héllo");
  expect(await files.list("/temp")).toEqual(["/temp/a.txt"]);
  expect(await files.list("/temp", { deep: true })).toEqual(["/temp/a.txt", "/temp/deep/b.bin"]);
  expect(await files.size("/temp")).toBe(9);

  await files.remove("/temp");
  expect(await files.size("/temp")).toBe(0);
  await expect(files.read("/temp/a.txt")).rejects.toThrow('There is no file "/temp/a.txt"');
  expect(await files.readText("/temporary")).toBe("another name");
});

test("append adds to the end of a file, and write replaces all of it", async () => {
  await files.append("/logs/a.log", "one ");
  await files.append("/logs/a.log", "two");
  expect(await files.readText("/logs/a.log")).toBe("one two");
  expect(await files.list("/logs")).toEqual(["/logs/a.log"]);
  await files.write("/logs/a.log", "new");
  expect(await files.readText("/logs/a.log")).toBe("new");
});

test.each(["", "/", "temp/a", "/temp/", "/temp/../logs/a", "//a"])("%j is no path", async (path) => {
  await expect(files.write(path, "x")).rejects.toThrow("is no path");
});
