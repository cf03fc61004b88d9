import { expect, test, vi } from "vitest";
import { openMeetings, showOpenMeeting } from "./openMeetings";

test("a meeting can be opened in a browser that refuses locks", async () => {
  const refuse = () => Promise.reject(new DOMException("The request was denied.", "SecurityError"));
  vi.stubGlobal("navigator", { locks: { request: refuse, query: refuse } });
  showOpenMeeting("5");
  expect(await openMeetings()).toEqual([]);
});
