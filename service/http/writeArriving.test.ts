import { createWriteStream, mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { PassThrough } from "node:stream";
import { expect, test } from "vitest";
import { writeArriving } from "./writeArriving";

test("the file of an upload that breaks off has closed when the error comes, so that it can be removed", async () => {
  const folder = mkdtempSync(join(tmpdir(), "kestova-"));
  const upload = new PassThrough();
  const file = createWriteStream(join(folder, "half"));
  const writing = writeArriving([upload], file);
  upload.destroy(new Error("cut"));
  expect(await writing.catch(({ message }) => [message, file.closed])).toEqual(["cut", true]);
  rmSync(folder, { recursive: true });
});
