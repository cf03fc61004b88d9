/*
 * Feeds encoded links to `reportShareId` and checks both its answer and the report it makes.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { shareOnlyId } from "../shareOnlyId";
import { reportShareId } from "./comeback";
import { KVShareReport } from "./KVShareReport";

beforeEach(() => {
  vi.stubGlobal("document", { querySelector: () => ({ content: "https://site.example" }) });
});

afterEach(() => {
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

/**
 * Builds an id as the app receives it: Base64 with "-" for "+" and "_" for "/".
 */
const idOf = (link: string) => btoa(link).replaceAll("+", "-").replaceAll("/", "_");

test("a user who comes back by a share link is reported with the link's owner", () => {
  const report = vi.spyOn(KVShareReport, "reportComeback").mockResolvedValue();
  // Kept in a variable because the link contains the current time, and a second call could differ.
  const link = shareOnlyId("42", 3, 5);
  expect(reportShareId(idOf(link))).toBe(true);
  expect(reportShareId(idOf("https://site.example/share?shareuid="))).toBe(true);
  expect(report.mock.calls).toEqual([
    ["42", link],
    ["", "https://site.example/share?shareuid="],
  ]);
});

// The other site's link decodes well but fails the check of the origin, even though it has a
// shareuid.
test.each(["", "hello world", idOf("https://other.example/share?shareuid=42"), "_____w"])(
  "%j is no share link",
  (text) => {
    const report = vi.spyOn(KVShareReport, "reportComeback").mockResolvedValue();
    expect(reportShareId(text)).toBe(false);
    expect(report).not.toHaveBeenCalled();
  },
);
