import { afterEach, expect, test } from "vitest";
import { signedIn } from "../../core/signedIn";
import { connectHost } from "../../platform/channels/channels";
import { recordingHost } from "../../platform/channels/recordingHost";
import { UserInfo } from "../../session/UserInfo";
import { askAbout } from "./accountCodes";

const unknown = 7;

afterEach(() => {
  UserInfo.userInfo.change({ mobile: "" });
});

test.each([
  ["a number in Germany is a German one", "DE", "15112345678", 0, ["+49 15112345678"]],
  ["a Chinese user may be in Germany, too", "DE", "13800000001", unknown, ["+49 13800000001", "+86 13800000001"]],
  ["a number with 0 is never tried as a Chinese one", "DE", "0151 12345678", unknown, ["+49 0151 12345678"]],
  ["a bracket before the 0 changes nothing", "DE", "(0151) 12345678", unknown, ["+49 (0151) 12345678"]],
  ["wide digits are digits, too", "DE", "０１５１１２３４５６７８", unknown, ["+49 015112345678"]],
  ["a number with its calling code is exact", "DE", "+4915112345678", unknown, ["+4915112345678"]],
  ["so is one with its calling code in brackets", "DE", "(0086) 13800000001", unknown, ["(0086) 13800000001"]],
  ["without an answer nothing else is tried", "DE", "15112345678", -1, ["+49 15112345678"]],
  ["in China nothing is added", "CN", "13800000001", unknown, ["13800000001"]],
  ["the user's own number is exact", "DE", "138 1234 5678", unknown, ["13812345678"]],
])("%s", async (_, getCountryCode, typed, code, tried) => {
  connectHost(recordingHost({ kv_local_plugin: { getCountryCode }, portixlogger: { info: null } }));
  signedIn.change({ areaCode: 86 });
  UserInfo.userInfo.change({ mobile: "13812345678" });
  const asked: string[] = [];
  const { account } = await askAbout(typed, unknown, async (account) => {
    asked.push(account);
    return { code };
  });
  expect(asked).toEqual(tried);
  expect(account).toBe(tried.at(-1));
});
