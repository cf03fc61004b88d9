import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { ValueMap } from "../../../protocol/values";
import { connectHost } from "../../platform/channels/channels";
import { recordingHost } from "../../platform/channels/recordingHost";
import { meetingRoomManager } from "../KVMeetingRoomManager";
import { KVToast } from "../KVToast";
import { signedIn } from "../signedIn";
import { openDoor, setDoors } from "./doors";
import { GlobalStatic } from "./GlobalStatic";
import { KVRouter } from "./KVRouter";
import { type Page, PageStack } from "./PageStack";

const room = { meetingId: "5", roomId: "6", channelId: "8" };
const home: Page = { draw: () => "home" };
const roomPage: Page = { draw: () => "room", dispose: () => meetingRoomManager.leave() };
let host = recordingHost();

beforeEach(() => {
  host = recordingHost({ portixlogger: { info: null, error: null }, portixtallyo: { reportTimesEvent: null } });
  connectHost(host);
  GlobalStatic.context.push(home);
  setDoors({ meetingRoom: async () => () => roomPage });
});

afterEach(() => {
  KVRouter.popToRoot();
  signedIn.clear();
  KVToast.loadingDismiss();
});

/** Waits for the reports, which are sent after the stored uid is read. */
function reports() {
  return vi.waitFor(() => {
    const sent = host.calls.filter(({ channel }) => channel === "portixtallyo").map(({ args }) => args as ValueMap);
    expect(sent).not.toEqual([]);
    return sent.map(({ property }) => property);
  });
}

const pages = () => GlobalStatic.context.pages.map(({ page }) => page);

test("two quick joins of one meeting open one room and send one report", async () => {
  expect(await Promise.all([KVRouter.pushMeetingRoom(room), KVRouter.pushMeetingRoom(room)])).toEqual([true, false]);
  expect(pages().filter((page) => page === roomPage)).toHaveLength(1);
  expect(await reports()).toHaveLength(1);
  KVRouter.popToRoot();
  expect(await KVRouter.pushMeetingRoom(room)).toBe(true);
});

const now = Date.now();

test.each([
  [
    "a guest who follows a link",
    { source: "fromLink", closeMic: true, closeCamera: true },
    { key2: "0", key3: "null", key4: "0", key5: "1", key7: "null", key8: "0" },
  ],
  [
    "a user who changed his name and took 90 s",
    { source: "fromJoinMeeting", nick: "New", oldNick: "Old", startTime: now - 90_700 },
    { key2: "1", key3: "4", key4: "1", key5: "0", key6: "Old", key7: "New", key8: "90" },
  ],
] as const)("the report of %s", async (_, join, property) => {
  vi.spyOn(Date, "now").mockReturnValueOnce(now);
  signedIn.change({ uid: "7", isAnonymous: join.source === "fromLink" });
  await KVRouter.pushMeetingRoom({ ...room, ...join });
  expect(await reports()).toMatchObject([{ key1: "5", ...property }]);
});

test("if a room cannot be loaded, the user is told and is in no meeting", async () => {
  setDoors({ meetingRoom: () => Promise.reject(new TypeError("Failed to fetch")) });
  expect(await KVRouter.pushMeetingRoom(room)).toBe(false);
  expect(meetingRoomManager.inMeeting).toBe(false);
  expect(KVToast.current?.text).not.toBe("");
});

test("a door that loads slowly shows a spinner, and opens once for two taps", async () => {
  vi.useFakeTimers();
  let load = (_: () => Page) => {};
  setDoors({ feedback: () => new Promise((resolve) => (load = resolve)) });
  const opened = Promise.all([openDoor("feedback", {}), openDoor("feedback", {})]);
  await vi.advanceTimersByTimeAsync(300);
  expect(KVToast.current?.content).toBe("loading");
  load(() => home);
  expect(await opened).toEqual([true, false]);
  vi.useRealTimers();
  expect(KVToast.current).toBeUndefined();
});

test("in the room, only the page that was tapped last opens, and none after the user has left", async () => {
  const pageOf = (name: string): Page => ({ name, draw: () => name });
  const loads: (() => void)[] = [];
  const lead = (name: string) => () =>
    new Promise<() => Page>((resolve) => loads.push(() => resolve(() => pageOf(name))));
  setDoors({ moreMenu: lead("more"), memberList: lead("members") });
  const context = new PageStack();
  const entered = GlobalStatic.context.push({ ...roomPage, name: "room" });
  const finishLoads = () => {
    for (const finish of loads.splice(0)) finish();
  };

  const opened = [openDoor("moreMenu", {}, context), openDoor("memberList", {}, context)];
  expect(KVToast.takesTouches).toBe(false);
  finishLoads();
  expect(await Promise.all(opened)).toEqual([false, true]);
  expect(context.pages.map(({ page }) => page.name)).toEqual(["members"]);

  const tooLate = openDoor("moreMenu", {}, context);
  entered.remove();
  finishLoads();
  expect(await tooLate).toBe(false);
});
