import { afterEach, beforeEach, expect, test } from "vitest";
import { KVToast } from "../core/KVToast";
import { KVLocaleManager } from "../core/texts/KVLocaleManager";
import { connectHost } from "../platform/channels/channels";
import { type RecordingHost, recordingHost } from "../platform/channels/recordingHost";
import { AppUpdate, chooseLanguage } from "./AppUpdate";

let host: RecordingHost;

function finding(found: object | Error): void {
  const checkUpdate = found instanceof Error ? found : JSON.stringify({ isForce: false, desc: "", ...found });
  host = recordingHost({ kv_local_plugin: { checkUpdate }, portixlogger: { info: null, error: null } });
  connectHost(host);
}

const checks = () => host.calls.filter(({ method }) => method === "checkUpdate").length;

beforeEach(() => {
  KVLocaleManager.localeManager.setLocale("en_US");
  KVToast.loadingDismiss();
  AppUpdate.forgetCheck();
  AppUpdate.offer(undefined);
});

afterEach(() => KVToast.loadingDismiss());

test.each([
  [{ code: -1 }, "No updates"],
  [{ code: 0 }, "No updates"],
  [{ code: -2 }, "Downloading update please wait..."],
  [new Error("no network"), "Network is unavailable"],
])("the result %j is only shown if the user asked for the check", async (found, text) => {
  finding(found);
  await AppUpdate.checkUpdate(0);
  expect(KVToast.current).toBeUndefined();
  await AppUpdate.checkUpdate(1);
  expect(KVToast.current?.text).toBe(text);
  expect(AppUpdate.offered).toBeUndefined();
});

test("each user gets one automatic check", async () => {
  finding({ code: 0, desc: "lang[en]\nNews" });
  await AppUpdate.checkUpdate(0);
  await AppUpdate.checkUpdate(0);
  expect(checks()).toBe(1);
  expect(AppUpdate.offered?.desc).toBe("lang[en]\nNews");
  AppUpdate.forgetCheck();
  await AppUpdate.checkUpdate(0);
  expect(checks()).toBe(2);
});

test.each([
  ["lang[zh]\n新闻\nlang[en]\nFaster\nSafer", "Faster\nSafer"],
  ["Lang[EN]\nNews\nlang[zh]\n新闻", "News"],
  ["lang[zh]\n新闻", ""],
  ["News", ""],
])("the English part of %j", (desc, part) => {
  expect(chooseLanguage(desc)).toBe(part);
});
