import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { clipboard } from "./clipboard";

const browser = {
  readText: vi.fn(async () => "123456789"),
  writeText: () => Promise.reject(new DOMException("Not now", "NotAllowedError")),
};
let permission: () => Promise<{ state: string }>;
let hasFocus = true;

beforeEach(() => {
  permission = async () => ({ state: "granted" });
  hasFocus = true;
  vi.stubGlobal("document", { hasFocus: () => hasFocus });
  vi.stubGlobal("navigator", { clipboard: browser, permissions: { query: () => permission() } });
});

afterEach(() => vi.unstubAllGlobals());

test("after a failed write the old text is not read again, but a new one is", async () => {
  expect(await clipboard.read()).toBe("123456789");
  expect(await clipboard.write("  ")).toBe(false);
  expect(await clipboard.read()).toBe("");
  browser.readText.mockResolvedValue("987654321");
  expect(await clipboard.read()).toBe("987654321");
});

test("the browser asks for permission only if the caller agrees, and only while the app has the focus", async () => {
  browser.readText.mockResolvedValue("12");
  const mayAsk = vi.fn(async () => true);
  permission = async () => ({ state: "prompt" });
  expect(await clipboard.read()).toBe("");
  hasFocus = false;
  expect(await clipboard.read(mayAsk)).toBe("");
  expect(mayAsk).not.toHaveBeenCalled();
  hasFocus = true;
  expect(await clipboard.read(mayAsk)).toBe("12");
  // Browsers without this permission want a tap for each read.
  permission = () => Promise.reject(new TypeError("clipboard-read"));
  expect(await clipboard.read(mayAsk)).toBe("");
});
