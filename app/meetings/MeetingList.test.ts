import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { signedIn } from "../core/signedIn";
import { connectHost } from "../platform/channels/channels";
import { recordingHost } from "../platform/channels/recordingHost";
import { type TestAnswers, testServer } from "../requests/testServer";
import { MeetingList } from "./MeetingList";

interface Question {
  pageIndex: number;
}

let host = recordingHost();
let answers: TestAnswers;
let list: MeetingList;

beforeEach(() => {
  answers = {};
  host = recordingHost({
    portix_service: { sendRequestWithParameters: testServer(answers) },
    portixtallyo: { reportMetrics: null },
    portixlogger: { info: null },
  });
  connectHost(host);
  signedIn.change({ uid: "7" });
  list = new MeetingList("reqAgendaList", 0);
});

afterEach(() => {
  signedIn.clear();
  vi.useRealTimers();
});

/** Sets how many meetings the servers have. The first ones get the given titles. */
function has(count: number, ...titles: string[]): void {
  answers.QueryMeetingSchedule = ({ pageIndex }: Question) => ({
    meetingInfo: Array.from({ length: Math.min(100, Math.max(0, count - pageIndex * 100)) }, (_, row) => {
      const at = pageIndex * 100 + row;
      return { meetingId: String(at + 1), title: titles[at] ?? "", joinPasswd: "4711" };
    }),
  });
}
const fail = () => {
  answers.QueryMeetingSchedule = () => undefined;
};

/** Loads more, as the view does at the end of the list. */
async function loadMore() {
  list.ends.footer.start(() => list.loadMore(), { callerEnds: true, showOutcome: 0 });
  await vi.waitFor(() => expect(list.ends.footer.state).toBe("idle"));
  const { success, noMore } = list.ends.footer;
  return { held: list.meetings.length, success, noMore };
}

test("130 meetings stay 130 after refreshes, repeated loads and failures", async () => {
  has(130);
  expect(await list.refresh()).toBe(true);
  expect(await loadMore()).toEqual({ held: 130, success: true, noMore: true });
  await list.refresh();
  expect(list.ends.footer.noMore).toBe(false);
  expect(await loadMore()).toEqual({ held: 130, success: true, noMore: true });

  fail();
  expect(await list.refresh()).toBe(false);
  expect(await loadMore()).toEqual({ held: 130, success: false, noMore: true });
  answers.QueryMeetingSchedule = () => ({ rescode: 3600099 });
  expect(await list.refresh({ fromStart: true })).toBe(false);
  expect([list.meetings.length, list.state]).toEqual([130, "known"]);

  has(250);
  await list.refresh({ fromStart: true });
  expect(list.meetings).toHaveLength(100);
  expect(await loadMore()).toEqual({ held: 200, success: true, noMore: false });
  expect(JSON.stringify(host.calls.filter(({ channel }) => channel === "portixlogger"))).not.toContain("4711");
});

test("a refresh replaced by a later one changes nothing and returns the later one's result", async () => {
  let answerLate = (_answer: object) => {};
  answers.QueryMeetingSchedule = () =>
    new Promise<object>((resolve) => {
      answerLate = resolve;
    });
  const first = list.refresh();
  has(1, "new");
  expect(await list.refresh()).toBe(true);
  answerLate({ meetingInfo: [{ meetingId: "1", title: "old" }] });
  expect(await first).toBe(true);
  expect(list.meetings.map(({ title }) => title)).toEqual(["new"]);
});

test("a meeting that moves to the next page between two loads is listed once, with its newest data", async () => {
  has(100);
  await list.refresh();
  answers.QueryMeetingSchedule = () => ({ meetingInfo: [{ meetingId: "100", status: 1 }] });
  expect(await loadMore()).toMatchObject({ held: 100 });
  expect(list.meetings.find(({ meetingId }) => meetingId === "100")?.status).toBe(1);
});

test("an empty list differs from one that failed to load", async () => {
  fail();
  const refresh = list.refresh();
  expect(list.state).toBe("unknown");
  await refresh;
  expect(list.state).toBe("failed");
  has(0);
  await list.refresh();
  expect([list.meetings.length, list.state]).toEqual([0, "known"]);
});

test("the next user never sees the previous user's meetings, even when an answer comes late", async () => {
  has(200);
  await list.refresh();
  await loadMore();
  const late = list.refresh();
  signedIn.change({ uid: "8" });
  expect([list.meetings.length, list.state]).toEqual([0, "unknown"]);
  expect(await late).toBe(false);
  await list.refresh();
  expect(list.meetings).toHaveLength(100);
});

test("the list covers a month; on January 31 it ends on March 3, since February has no such day", async () => {
  vi.useFakeTimers({ now: new Date(2026, 0, 31, 9, 30), toFake: ["Date"] });
  let asked = {};
  answers.QueryMeetingSchedule = (request: object) => {
    asked = request;
    return {};
  };
  await list.refresh();
  const window = { beginTime: "2026-01-30 09:30:00", endTime: "2026-03-03 09:30:00" };
  expect(asked).toMatchObject({ ...window, uid: "7", rows: 100, pageIndex: 0, conds: { member: "7" }, cycleType: 0 });
});
