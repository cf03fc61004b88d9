import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { ValueMap } from "../../../protocol/values";
import { CommonAlert } from "../../core/CommonAlert";
import { KVToast } from "../../core/KVToast";
import { setDoors } from "../../core/navigation/doors";
import { GlobalStatic } from "../../core/navigation/GlobalStatic";
import { PageStack } from "../../core/navigation/PageStack";
import { NetUtil } from "../../core/phone/NetUtil";
import { LocalStorage } from "../../core/preferences/LocalStorage";
import { signedIn } from "../../core/signedIn";
import { KVLocaleManager } from "../../core/texts/KVLocaleManager";
import { connectHost } from "../../platform/channels/channels";
import { type RecordingHost, recordingHost } from "../../platform/channels/recordingHost";
import { testServer } from "../../requests/testServer";
import { RoomExit } from "./RoomExit";
import { StayReport } from "./StayReport";
import { CommonDataModel } from "./state/CommonDataModel";

let host: RecordingHost;
let refusal: { rescode: number; description?: string };
let dataModel: CommonDataModel;
let exit: RoomExit;

GlobalStatic.context.push({ name: "home", draw: () => null });

beforeEach(() => {
  vi.useFakeTimers({ toFake: ["Date"], now: 0 });
  KVLocaleManager.localeManager.setLocale("en_US");
  signedIn.change({ uid: "7", isAnonymous: false });
  refusal = { rescode: 0 };
  host = recordingHost({
    portix_service: {
      sendRequestWithParameters: testServer({ MeetingEnd: () => refusal }),
    },
    portixtallyo: { reportTimesEvent: null, reportMetrics: null },
    portixlogger: { info: null, error: null },
  });
  connectHost(host);
  setDoors({ meetingScore: async () => () => ({ name: "score", draw: () => null }) });
  enter("1");
});

afterEach(() => {
  GlobalStatic.context.popToRoot();
  KVToast.loadingDismiss();
  vi.useRealTimers();
  vi.restoreAllMocks();
});

function enter(meetingId: string): void {
  const facts = { meetingId, roomId: "6", channelId: "8" };
  dataModel = new CommonDataModel(facts);
  const stay = new StayReport(facts, dataModel);
  exit = new RoomExit(dataModel, new PageStack(), stay);
  GlobalStatic.context.push({ name: "room", draw: () => null });
  stay.joined();
}

const pages = () => GlobalStatic.context.pages.map(({ page }) => page.name).join(" ");

async function reports(label: string) {
  return await vi.waitFor(() => {
    const sent = host.calls.map(({ args }) => args as ValueMap).filter((args) => args?.label === label);
    expect(sent).not.toEqual([]);
    return sent.map(({ property }) => property as ValueMap);
  });
}

/** Taps the close button, then one of the two answers. */
async function answer(button: "cancel" | "confirm"): Promise<void> {
  const showAlert = vi.spyOn(CommonAlert, "showAlert");
  exit.onCloseAlertShow();
  showAlert.mock.lastCall?.[0][button]?.();
  await host.settle();
}

const endRequests = () => host.calls.filter(({ channel }) => channel === "portix_service").length;

test("when several events end a room at once, only the first removes its page", async () => {
  vi.setSystemTime(600_000);
  exit.onMeetingEnd();
  exit.onKickOff("You were removed");
  await exit.leaveRoomUI();
  await expect.poll(() => pages()).toBe("home score");
  GlobalStatic.context.push({ name: "other", draw: () => null });
  await exit.leaveRoomUI();
  expect(pages()).toBe("home score other");
});

test("the user is asked to rate a meeting once, and only after ten minutes", async () => {
  const stayFor = async (meetingId: string, milliseconds: number) => {
    GlobalStatic.context.popToRoot();
    enter(meetingId);
    vi.setSystemTime(Date.now() + milliseconds);
    await exit.leaveRoomUI();
    return pages();
  };
  expect(await stayFor("2", 599_999)).toBe("home");
  expect(await stayFor("2", 600_000)).toBe("home score");
  expect(await stayFor("2", 600_000)).toBe("home");
  signedIn.change({ isAnonymous: true });
  expect(await stayFor("3", 600_000)).toBe("home");
});

test("the user can leave even if the storage fails", async () => {
  vi.setSystemTime(600_000);
  vi.spyOn(LocalStorage, "getBool").mockRejectedValue(new Error("The storage is broken"));
  await exit.leaveRoomUI().catch(() => {});
  expect(pages()).toBe("home");
});

test.each([
  ["the host ends the meeting", { rescode: 0 }, true, 1, undefined],
  ["the server refuses", { rescode: 3600099 }, true, 1, "Please try again"],
  ["there is no network", { rescode: 0 }, false, 0, "Network is unavailable"],
])("%s: the host leaves in any case, and is told about a failure", async (_, answered, hasNetwork, requests, toast) => {
  refusal = answered;
  vi.spyOn(NetUtil, "hasNetwork").mockReturnValue(hasNetwork);
  dataModel.self.setHost(true);
  await answer("cancel");
  await expect.poll(() => pages()).toBe("home");
  expect(endRequests()).toBe(requests);
  expect(KVToast.current?.text).toBe(toast);
});

test("a user who is no longer host when he answers does not end the meeting", async () => {
  dataModel.self.setHost(true);
  const showAlert = vi.spyOn(CommonAlert, "showAlert");
  exit.onCloseAlertShow();
  dataModel.self.setHost(false);
  showAlert.mock.lastCall?.[0].cancel?.();
  await expect.poll(() => pages()).toBe("home");
  expect(endRequests()).toBe(0);
});

test("a member may stay, or leave after 95.9 seconds", async () => {
  await answer("cancel");
  expect(pages()).toBe("home room");
  vi.setSystemTime(95_900);
  await answer("confirm");
  expect(await reports("0012")).toEqual([{ key1: "2", key2: "1", key3: "0", key4: "1", key5: "95", key6: "1" }]);
});

const reasonOf = (rescode: number) => JSON.stringify({ rescode, unblocktime: new Date(2027, 0, 2, 3, 4).getTime() });

test.each([
  ["a member", {}, "Meeting ends", "Meeting ends"],
  ["the host", { isHost: true }, "Meeting ends", undefined],
  ["a host who was offline", { isHost: true, wasOffline: true }, "Meeting ends", "Meeting ends"],
  ["a guest", { isAnonymous: true }, "Meeting ends", "Meeting ends"],
  ["a barred guest", { isAnonymous: true }, reasonOf(4), expect.stringContaining("2027/01/02 03:04")],
  ["a guest removed for another reason", { isAnonymous: true }, reasonOf(3), undefined],
])(
  "what %s reads when he is removed",
  (_, who: { isHost?: boolean; isAnonymous?: boolean; wasOffline?: boolean }, reason, toast) => {
    signedIn.change({ isAnonymous: who.isAnonymous ?? false });
    dataModel.self.setHost(who.isHost ?? false);
    exit.onKickOff(reason, who.wasOffline);
    expect(KVToast.current?.text).toEqual(toast);
  },
);
