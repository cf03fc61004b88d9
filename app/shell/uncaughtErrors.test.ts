import { afterEach, expect, test, vi } from "vitest";
import { connectHost } from "../platform/channels/channels";
import { recordingHost } from "../platform/channels/recordingHost";
import { hearUncaughtErrors } from "./uncaughtErrors";

afterEach(() => vi.unstubAllGlobals());

test("an uncaught error is logged in two lines, and a failing log causes no further error", async () => {
  const page = new EventTarget();
  vi.stubGlobal("window", page);
  const host = recordingHost({ portixlogger: { info: new Error("The disk is full") } });
  connectHost(host);
  hearUncaughtErrors();
  page.dispatchEvent(Object.assign(new Event("error"), { error: new Error("Broken") }));
  page.dispatchEvent(Object.assign(new Event("unhandledrejection"), { reason: "No answer" }));
  page.dispatchEvent(new Event("error"));
  await host.settle();
  const lines = host.calls.map(({ args }) => (args as { msg: string }).msg.split("\n")[0]);
  expect(lines).toEqual(["error : Error: Broken", "stackTrace : Error: Broken", "error : No answer", "stackTrace : "]);
});
