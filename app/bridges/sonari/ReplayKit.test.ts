/*
 * Checks the screen sharing calls against a recorded host: which callback hears a press, and what
 * reaches the log when a value is handed over.
 */
import { expect, test, vi } from "vitest";
import { connectHost } from "../../platform/channels/channels";
import { recordingHost } from "../../platform/channels/recordingHost";
import { ReplayKit } from "./ReplayKit";

// `setUploadConfig` is for iOS only. Without this, it could answer -1 and send nothing.
vi.mock("../../platform/device/platformKind", () => ({ isIOS: () => true }));

test("the button drawn last hears the press", async () => {
  const host = recordingHost({ portixlogger: { debug: null } });
  connectHost(host);
  const [first, last] = [vi.fn(), vi.fn()];
  ReplayKit.onPressed(first);
  ReplayKit.onPressed(last);
  await host.callApp("portixsonari", "onPressed");
  await host.callApp("portixsonari", "onSomethingElse");
  expect(first).not.toHaveBeenCalled();
  expect(last).toHaveBeenCalledOnce();
});

test("the log never shows a value for the broadcast", async () => {
  const host = recordingHost({ portixlogger: { info: null }, portixsonari: { setUploadConfig: 0 } });
  connectHost(host);
  expect(await ReplayKit.setUploadConfig({ groupId: "group", key: "token", value: "secret" })).toBe(0);
  // The first recorded call is the log line, because `bridge` logs before it sends.
  expect(host.calls[0]?.args).toEqual({
    tag: "PortixReplayKitVund",
    msg: "setUploadConfig groupId: group, key: token",
  });
});
