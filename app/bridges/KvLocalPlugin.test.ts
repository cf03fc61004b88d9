import { beforeEach, expect, test, vi } from "vitest";
import { connectHost } from "../platform/channels/channels";
import { recordingHost } from "../platform/channels/recordingHost";
import { isIOS } from "../platform/device/platformKind";
import { KvLocalPlugin } from "./KvLocalPlugin";

vi.mock("../platform/device/platformKind", () => ({ isIOS: vi.fn(() => false) }));

const replies: Record<string, unknown> = {};
const host = recordingHost({
  kv_local_plugin: {
    isWeixinAvailable: () => replies.installed,
    checkUpdate: () => replies.update,
    getSharePath: "/share",
    stopIOSScreenRecord: "",
  },
});

beforeEach(() => {
  connectHost(host);
  host.calls.length = 0;
});

test.each([
  [1, true],
  [0, false],
  [true, false],
  [null, false],
])("the reply %s means installed: %s", async (reply, installed) => {
  replies.installed = reply;
  expect(await KvLocalPlugin.isWeixinAvailable()).toBe(installed);
});

test("an update is read with its texts", async () => {
  replies.update = '{"isForce":false,"code":0,"desc":"lang[en]\\nFaster"}';
  expect(await KvLocalPlugin.checkUpdate({ type: 1 })).toEqual({ isForce: false, code: 0, desc: "lang[en]\nFaster" });
});

test.each(["no JSON", "[]", '{"isForce":1,"code":0,"desc":""}', null])(
  "the update check rejects the reply %s",
  async (reply) => {
    replies.update = reply;
    await expect(KvLocalPlugin.checkUpdate({ type: 0 })).rejects.toThrow();
  },
);

test("only an iPhone is asked for the folder and the end of a broadcast", async () => {
  expect(await KvLocalPlugin.getiOSSharePath({ appGroup: "group" })).toBe("");
  expect(await KvLocalPlugin.stopIOSScreenRecord()).toBe("");
  expect(host.calls).toEqual([]);
  vi.mocked(isIOS).mockReturnValue(true);
  expect(await KvLocalPlugin.getiOSSharePath({ appGroup: "group" })).toBe("/share");
  await KvLocalPlugin.stopIOSScreenRecord();
  expect(host.calls.map(({ method, args }) => [method, args])).toEqual([
    ["getSharePath", { appGroup: "group" }],
    ["stopIOSScreenRecord", {}],
  ]);
});
