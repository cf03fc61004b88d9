import { afterEach, expect, test, vi } from "vitest";
import { AppGroup } from "./AppGroup";
import { localPlugin } from "./localPlugin";
import { shareSheet } from "./shareSheet";

const plugin = localPlugin(new AppGroup());

afterEach(() => vi.unstubAllGlobals());

test.each([
  ["1.0.0", -1],
  ["0.9.10", -1],
  ["1.0.10", 0],
])("the service's version %s is an update: %i", async (version, code) => {
  vi.stubGlobal("fetch", async () => Response.json({ version, isForce: false, desc: "lang[en]\nNew" }));
  expect(JSON.parse(String(await plugin.checkUpdate?.({ type: 1 })))).toMatchObject({ code, isForce: false });
});

test.each([
  ["13800000001", "CN", 1],
  ["1380000000", "CN", 0],
  ["015112345678", "CN", 0],
  ["01012345678", "CN", 1],
  // Argentines also sign in without the 9 of mobile numbers.
  ["1123456789", "AR", 1],
  ["2025550123", "US", 1],
  ["004915112345678", "US", 1],
  ["001234567", "TJ", 1],
  ["13800000001", "nowhere", 0],
])("%s in %s: %i", async (phoneNumber, countryCode, valid) => {
  expect(await plugin.isValidPhoneNumber?.({ phoneNumber, countryCode })).toBe(valid);
});

test.each([
  ["an estimate", { estimate: async () => ({ quota: 3 * 1024 * 1024, usage: 1024 * 1024 }) }, 2],
  ["none", {}, 1024],
])("the free storage where the browser gives %s", async (_, storage, megabytes) => {
  vi.stubGlobal("navigator", { storage });
  expect(await plugin.getFreePhoneStorageInMB?.({})).toBe(megabytes);
});

test.each([
  ["without a share sheet", undefined, 1, 30001],
  ["without one, for DingTalk", undefined, 5, 300001],
  ["closed by the user", () => Promise.reject(new DOMException("", "AbortError")), 1, 1],
  ["shared", () => Promise.resolve(), 5, 0],
])("sharing %s", async (_, share, channel, code) => {
  vi.stubGlobal("navigator", share ? { share } : {});
  const answer = await shareSheet.shareWithPlatform?.({ title: "Today", url: "https://example.org", channel });
  expect(answer).toMatchObject({ success: code === 0, code });
});
