/*
 * Checks how events from the phone reach the listeners and which calls reach the phone. A fresh
 * recording host is connected before each test; it gives prepared answers, emits events and keeps
 * the calls for comparison.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { deepLinkChannel, deepLinkEvents } from "../platform/channels/channelNames";
import { connectHost } from "../platform/channels/channels";
import { recordingHost } from "../platform/channels/recordingHost";
import { androidFacts } from "../platform/device/deviceFacts";
import { isAndroid } from "../platform/device/platformKind";
import { DeepLinkBloc } from "./DeepLinkBloc";

// Vitest moves these calls above the imports, so the tested code gets the mocks, too.
vi.mock("../platform/device/platformKind");
vi.mock("../platform/device/deviceFacts");

let host = recordingHost();

beforeEach(() => {
  host = recordingHost({
    [deepLinkChannel]: { initialLink: null, kickoffForegroundService: "" },
    portixlogger: { info: null, error: null },
  });
  connectHost(host);
});

test("each listener hears a link once, and the log never shows its password", async () => {
  const heard: string[] = [];
  const stopFirst = DeepLinkBloc.addListener({ onLink: (link) => heard.push(`first ${link}`) });
  const stopSecond = DeepLinkBloc.addListener({
    onLink: (link) => heard.push(`second ${link}`),
    onPhoneCall: () => heard.push("the phone"),
  });
  // The empty text and the number must reach no listener. The last event is a phone call, not a
  // link.
  for (const event of ["https://site/?meetingid=7&pwd=secret", "", 5, "phoneCallComing"]) {
    host.emit(deepLinkEvents, event);
  }
  // The events have to arrive before the listeners are removed.
  await host.settle();
  stopFirst();
  stopSecond();
  const link = "https://site/?meetingid=7&pwd=secret";
  expect(heard).toEqual([`first ${link}`, `second ${link}`, "the phone"]);
  expect(JSON.stringify(host.calls)).not.toContain("secret");
});

test("without a link, or when the call fails, the answer is undefined", async () => {
  expect(await DeepLinkBloc.startUri()).toBeUndefined();
  // The host has no answer for this method, so this is the failing call.
  expect(await DeepLinkBloc.getChannel()).toBeUndefined();
});

test.each([
  ["an iPhone", false, 0, 0],
  ["an old Android", true, 27, 0],
  ["Android", true, 28, 1],
])("the foreground service on %s (Android: %s, level %d) gets %d calls", async (_, android, sdkLevel, calls) => {
  vi.mocked(isAndroid).mockReturnValue(android);
  vi.mocked(androidFacts).mockResolvedValue({ model: "", sdkLevel });
  await DeepLinkBloc.kickoffForegroundService(true);
  // The device facts are mocked and add no call. Level 27 is just below the limit, and 28 is the
  // first one allowed.
  expect(host.calls).toHaveLength(calls);
  // The flag is sent as text, not as a boolean.
  if (calls > 0) expect(host.calls[0]?.args).toEqual({ isKickoff: "true" });
});
