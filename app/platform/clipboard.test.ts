import { expect, test, vi } from "vitest";
import { clipboard } from "./clipboard";

test("a text that the browser would not let the app replace is not offered again, but the next one is", async () => {
  const browser = {
    readText: vi.fn(async () => "123456789"),
    writeText: () => Promise.reject(new DOMException("Not now", "NotAllowedError")),
  };
  vi.stubGlobal("navigator", { clipboard: browser, userActivation: { isActive: true } });
  expect(await clipboard.read()).toBe("123456789");
  expect(await clipboard.write("  ")).toBe(false);
  expect(await clipboard.read()).toBe("");
  browser.readText.mockResolvedValue("987654321");
  expect(await clipboard.read()).toBe("987654321");
  vi.unstubAllGlobals();
});
