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

/** The servers have so many meetings, the first ones with a title of their own. */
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

/** As the end of a list does it. */
async function loadMore() {
  list.ends.footer.start(() => list.loadMore(), { callerEnds: true, showOutcome: 0 });
  await vi.waitFor(() => expect(list.ends.footer.state).toBe("idle"));
  const { success, noMore } = list.ends.footer;
  return { held: list.meetings.length, success, noMore };
}

test("130 meetings stay 130, whatever is refreshed, loaded again or fails", async () => {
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

test("an overtaken refresh changes nothing and ends as the later one", async () => {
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

test("a meeting that moved to the next page meanwhile stands there once, as it is now", async () => {
  has(100);
  await list.refresh();
  answers.QueryMeetingSchedule = () => ({ meetingInfo: [{ meetingId: "100", status: 1 }] });
  expect(await loadMore()).toMatchObject({ held: 100 });
  expect(list.meetings.find(({ meetingId }) => meetingId === "100")?.status).toBe(1);
});

test("an empty list is told from one that never came", async () => {
  fail();
  const refresh = list.refresh();
  expect(list.state).toBe("unknown");
  await refresh;
  expect(list.state).toBe("failed");
  has(0);
  await list.refresh();
  expect([list.meetings.length, list.state]).toEqual([0, "known"]);
});

test("the next user sees nothing of the last one's meetings, not even of a late answer", async () => {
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

test("a day that the next month lacks runs over into the one after", async () => {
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
