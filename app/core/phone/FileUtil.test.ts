import { expect, test } from "vitest";
import { files } from "../../platform/storage/files";
import { FileUtil, sizeText } from "./FileUtil";

test("the cache size counts all temporary files, and clearing it deletes only them", async () => {
  await files.write("/temp/a.zip", new Uint8Array(1000));
  await files.write("/temp/pictures/b.png", new Uint8Array(560));
  await files.write("/logs/today.log", "line");
  expect(await FileUtil.loadCache()).toBe("1.52K");
  await FileUtil.clearCache();
  expect(await FileUtil.loadCache()).toBe("0.00B");
  expect(await files.readText("/logs/today.log")).toBe("line");
});

test.each([
  [1024, "1024.00B"],
  [1025, "1.00K"],
  [1_572_864, "1.50M"],
  [2 ** 41, "2048.00G"],
])("%d bytes are written as %s", (bytes, text) => {
  expect(sizeText(bytes)).toBe(text);
});
