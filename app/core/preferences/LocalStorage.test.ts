import { expect, test, vi } from "vitest";
import { LocalStorage } from "./LocalStorage";

test("a value of any type can be read at once", async () => {
  void LocalStorage.set("draft", "x".repeat(100_000));
  void LocalStorage.setBool("beauty", false);
  void LocalStorage.setInt("level", 9);
  void LocalStorage.setStringList("locale", ["zh", "CN"]);
  expect((await LocalStorage.get("draft"))?.length).toBe(100_000);
  expect(await LocalStorage.getBool("beauty", true)).toBe(false);
  expect(await LocalStorage.getInt("level")).toBe(9);
  expect(await LocalStorage.getStringList("locale")).toEqual(["zh", "CN"]);
  void LocalStorage.remove("draft");
  expect(await LocalStorage.get("draft")).toBeNull();
});

test("a value of the wrong type counts as missing, and fractions are rejected", async () => {
  await LocalStorage.set("name", "Ann");
  expect(await LocalStorage.getBool("name", true)).toBe(true);
  await expect(LocalStorage.setInt("level", 1.5)).rejects.toThrow(TypeError);
});

test("values are kept after a reload, and other open pages see changes", async () => {
  expect(await LocalStorage.set("kept", "yes")).toBe(true);
  vi.resetModules();
  const { LocalStorage: neighbour } = await import("./LocalStorage");
  expect(await neighbour.get("kept")).toBe("yes");
  await neighbour.set("kept", "no");
  await vi.waitFor(async () => expect(await LocalStorage.get("kept")).toBe("no"));
});

test("where the browser may store nothing, values last until the page closes", async () => {
  function refuse(): never {
    throw new DOMException("The operation is insecure.", "SecurityError");
  }
  vi.stubGlobal("BroadcastChannel", refuse);
  vi.stubGlobal("indexedDB", { open: refuse });
  vi.spyOn(console, "error").mockReturnValue();
  vi.resetModules();
  const { LocalStorage: refused } = await import("./LocalStorage");
  expect(await refused.set("name", "Ann")).toBe(false);
  expect(await refused.get("name")).toBe("Ann");
});
