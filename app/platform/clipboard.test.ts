import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { clipboard } from "./clipboard";

const browser = {
  readText: vi.fn(async () => "123456789"),
  writeText: vi.fn(async (_text: string) => {}),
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
  browser.writeText.mockRejectedValueOnce(new DOMException("Not now", "NotAllowedError"));
  expect(await clipboard.write("  ")).toBe(false);
  expect(await clipboard.read()).toBe("");
  browser.readText.mockResolvedValue("987654321");
  expect(await clipboard.read()).toBe("987654321");
});

test("what the user copied in this tab is not read, but what he copied elsewhere is", async () => {
  const page = Object.assign(new EventTarget(), { hasFocus: () => true });
  vi.stubGlobal("document", page);
  vi.stubGlobal("getSelection", () => "Meeting\n123 456 789");
  vi.resetModules();
  const { clipboard } = await import("./clipboard");
  for (const copy of [() => clipboard.write("Meeting\n123 456 789"), () => page.dispatchEvent(new Event("copy"))]) {
    browser.readText.mockResolvedValue("Meeting 987654321");
    expect(await clipboard.read()).toBe("Meeting 987654321");
    await copy();
    // As Windows returns it.
    browser.readText.mockResolvedValue("Meeting\r\n123 456 789");
    expect(await clipboard.read()).toBe("");
    await clipboard.write("  ");
    expect(await clipboard.read()).not.toBe("");
  }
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
