import { expect, test, vi } from "vitest";
import { openMeetings, showOpenMeeting } from "./openMeetings";

test("a browser that refuses locks keeps nobody out of a meeting", async () => {
  const refuse = () => Promise.reject(new DOMException("The request was denied.", "SecurityError"));
  vi.stubGlobal("navigator", { locks: { request: refuse, query: refuse } });
  showOpenMeeting("5");
  expect(await openMeetings()).toEqual([]);
});
