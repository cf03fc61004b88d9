import { expect, test, vi } from "vitest";
import { PortixServiceError } from "../../bridges/PortixService";
import { connectHost } from "../../platform/channels/channels";
import { MissingMethodError, PlatformError } from "../../platform/channels/Host";
import { recordingHost } from "../../platform/channels/recordingHost";
import { throwLater } from "../../platform/throwLater";
import { unawaited } from "./KVLogger";

vi.mock("../../platform/throwLater");

test.each([
  [new TypeError("x is undefined"), true],
  ["a text in place of an error", true],
  [undefined, true],
  [new PortixServiceError("No answer"), false],
  [new PlatformError("error", "No camera"), false],
  [new MissingMethodError("sdk", "join"), false],
  [AbortSignal.abort().reason, false],
])("%s is logged, and reported as uncaught: %s", async (error, isUncaught) => {
  const host = recordingHost({ portixlogger: { error: null } });
  connectHost(host);
  vi.mocked(throwLater).mockClear();
  unawaited(Promise.reject(error), "Tag");
  await host.settle();
  expect(host.calls).toMatchObject([{ method: "error", args: { tag: "Tag", msg: String(error) } }]);
  expect(vi.mocked(throwLater).mock.calls).toEqual(isUncaught ? [[error]] : []);
});
