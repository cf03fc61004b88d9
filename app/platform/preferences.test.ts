import { expect, test, vi } from "vitest";
import { preferences } from "./preferences";

test("a value can be read at once, whatever its kind", async () => {
  void preferences.set("draft", "x".repeat(100_000));
  void preferences.set("beauty", false);
  void preferences.set("level", 9);
  void preferences.set("locale", ["zh", "CN"]);
  expect((await preferences.text("draft"))?.length).toBe(100_000);
  expect(await preferences.flag("beauty")).toBe(false);
  expect(await preferences.integer("level")).toBe(9);
  expect(await preferences.texts("locale")).toEqual(["zh", "CN"]);
  void preferences.remove("draft");
  expect(await preferences.text("draft")).toBeNull();
});

test("a value of another kind is an error, not a default", async () => {
  await preferences.set("name", "Ann");
  await expect(preferences.flag("name")).rejects.toThrow(TypeError);
  await expect(preferences.set("level", 1.5)).rejects.toThrow(TypeError);
});

test("values outlive the page, and what one page writes its neighbour knows", async () => {
  expect(await preferences.set("kept", "yes")).toBe(true);
  vi.resetModules();
  const { preferences: neighbour } = await import("./preferences");
  expect(await neighbour.text("kept")).toBe("yes");
  await neighbour.set("kept", "no");
  await vi.waitFor(async () => expect(await preferences.text("kept")).toBe("no"));
});
