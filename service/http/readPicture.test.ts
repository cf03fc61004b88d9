import { expect, test } from "vitest";
import { readPicture } from "./readPicture";

const jpeg = (...segments: string[]) => Buffer.from(["ffd8", ...segments].join(""), "hex");
const start = "ffe000104a46494600010100000100010000";
/** A frame of 3 x 2 pixels, as progressive files have it. */
const frame = "ffc200110800020003";

test.each<[string, Buffer]>([
  ["JPEG", jpeg(start, frame)],
  ["JPEG whose comment looks like a smaller picture", jpeg("ff", "fffe000b", "ffc000110800010001", frame)],
  ["lossy WebP", Buffer.from("UklGRiQAAABXRUJQVlA4IBgAAAAwAQCdASoDAAIADMDOJaQAA3AA/g==", "base64")],
  ["lossless WebP", Buffer.from("UklGRh4AAABXRUJQVlA4TBEAAAAvAkAAAAfQ//73v/+BiOh/AAA=", "base64")],
  ["extended WebP", Buffer.from("UklGRlgAAABXRUJQVlA4WAoAAAAIAAAAAgAAAQAAVlA4IBgAAAAwAQ==", "base64")],
])("the size of a %s", (_, file) => {
  expect(readPicture(file)).toMatchObject({ width: 3, height: 2 });
});

test("files that no browser shows have no size", () => {
  for (const file of [jpeg(start), jpeg(start, "00", frame), Buffer.from("<svg/>")])
    expect(readPicture(file)).toBeUndefined();
});
