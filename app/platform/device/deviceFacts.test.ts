import { afterEach, expect, test, vi } from "vitest";
import { androidFacts, iosFacts } from "./deviceFacts";
import { isIOS } from "./platformKind";

afterEach(() => vi.unstubAllGlobals());

const chrome = "AppleWebKit/537.36 (KHTML, like Gecko) Chrome/120.0.0.0";

test.each([
  ["an older phone", `Mozilla/5.0 (Linux; Android 8; MI 8 Build/OPM1.171019.026) ${chrome}`, undefined, "MI 8", 26],
  [
    "a newer phone, which hints at its model",
    `Mozilla/5.0 (Linux; Android 10; K) ${chrome} Mobile`,
    { platform: "Android", platformVersion: "14.0.0", model: "Pixel 8" },
    "Pixel 8",
    34,
  ],
  ["a phone that tells nothing", `Mozilla/5.0 (Linux; Android 10; K) ${chrome}`, undefined, "Browser", 29],
  ["a desktop", `Mozilla/5.0 (X11; Linux x86_64) ${chrome}`, { platform: "Linux", model: "" }, "Browser", 34],
])("the facts of %s", async (_, userAgent, hints, model, sdkLevel) => {
  const userAgentData = hints && { getHighEntropyValues: async () => hints };
  vi.stubGlobal("navigator", { userAgent, userAgentData, maxTouchPoints: 0 });
  expect(isIOS()).toBe(false);
  expect(await androidFacts()).toEqual({ model, sdkLevel });
});

test.each([
  ["an iPhone", "Mozilla/5.0 (iPhone; CPU iPhone OS 14_2 like Mac OS X) Version/14.0", "iPhone", "14.2"],
  [
    "an iPad, which calls itself a Macintosh",
    "Mozilla/5.0 (Macintosh; Intel Mac OS X 10_15_7) Version/17.4",
    "iPad",
    "17.4",
  ],
])("the facts of %s", (_, userAgent, model, systemVersion) => {
  vi.stubGlobal("navigator", { userAgent, maxTouchPoints: 5 });
  expect(isIOS()).toBe(true);
  expect(iosFacts()).toEqual({ systemName: "iOS", systemVersion, model, name: model });
});
