/*
 * Sends feedback through a stubbed `fetch` while the host lists no log files, and looks at the
 * posted form.
 */
import { expect, test, vi } from "vitest";
import { connectHost } from "../../platform/channels/channels";
import { recordingHost } from "../../platform/channels/recordingHost";
import { sendFeedback } from "./sendFeedback";

test("the text is sent even if there is no log", async () => {
  const service = vi.fn(async (_address: string, _request: { body: FormData }) => new Response(null, { status: 204 }));
  vi.stubGlobal("fetch", service);
  connectHost(
    recordingHost({ portixlogger: { info: null, error: null, logFiles: [] }, portixtallyo: { getDeviceID: "device" } }),
  );
  // A 204 without a body counts as accepted, and the form's single key shows that no file was
  // attached.
  expect(await sendFeedback({ comment: "Good", contact: "" })).toBe(true);
  expect([...(service.mock.lastCall?.[1].body.keys() ?? [])]).toEqual(["nolvy"]);
});
