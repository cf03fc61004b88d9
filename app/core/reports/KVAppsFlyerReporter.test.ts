/*
 * Runs the install attribution's reports against a recording host and reads the sent events back
 * from its calls. The stored days and seconds and the faked date decide what is sent, so the tests
 * move the date by hand.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { ValueMap } from "../../../protocol/values";
import { connectHost } from "../../platform/channels/channels";
import { recordingHost } from "../../platform/channels/recordingHost";
import { LocalStorage } from "../preferences/LocalStorage";
import { signedIn } from "../signedIn";
import { KVAppsFlyerReporter, KVAppsFlyerUtils } from "./KVAppsFlyerReporter";

let host = recordingHost();
const events = () =>
  host.calls.flatMap(({ method, args }) => (method === "trackEventAppsFlyer" ? [(args as ValueMap).eventName] : []));

beforeEach(() => {
  // Only Date is faked, so the awaited storage and `host.settle` can still finish.
  vi.useFakeTimers({ toFake: ["Date"] });
  host = recordingHost();
  connectHost(host);
});

afterEach(() => {
  // The module holds the interval, which would otherwise outlive its test.
  KVAppsFlyerUtils.cancelInRoomOver30MinTimer();
  vi.useRealTimers();
});

test("an event contains the signed-in user's uid, unless it has its own", async () => {
  signedIn.change({ uid: "7" });
  KVAppsFlyerReporter.reportLoginClickT();
  KVAppsFlyerReporter.report("own", { uid: 8 });
  // Clearing before the host settles shows that the uid is read at the call, not at the sending.
  signedIn.clear();
  await host.settle();
  const told = host.calls.filter(({ method }) => method === "trackEventAppsFlyer").map(({ args }) => args);
  expect(told).toEqual([
    { eventName: "login_click_t", eventValues: { uid: 7 } },
    { eventName: "own", eventValues: { uid: 8 } },
  ]);
});

test("the first sign-in is reported, then at most one a day for the next five days", async () => {
  // Day 04 is 3 days after day 01 and gives `_3` once, day 06 gives `_5`, and day 07 is 6 days
  // after and gives nothing.
  for (const day of ["01", "01", "04", "04", "06", "07"]) {
    vi.setSystemTime(new Date(`2026-03-${day}T12:00:00`));
    await KVAppsFlyerReporter.reportLoginSuccessT0T5();
  }
  await host.settle();
  expect(events()).toEqual(["login_success_t", "login_success_t_3", "login_success_t_5"]);
});

test("half an hour in meetings is reported once a day", async () => {
  vi.setSystemTime(new Date("2026-03-01T12:00:00"));
  await LocalStorage.set("duration_in_room_day", "2026-03-01");
  await LocalStorage.setInt("duration_in_room_time", 1780);
  const started = vi.spyOn(globalThis, "setInterval");
  const tick = async () => {
    // The callback is taken from the spy, so a tick needs no wait of 20 seconds.
    const [count] = started.mock.lastCall ?? [];
    await count?.();
    await host.settle();
    return [events().length, await LocalStorage.getInt("duration_in_room_time")];
  };
  // 1780 + 20 is stored as 1800 without an event, the next tick finds 1800 and reports, and the
  // third finds the marker and stops the timer.
  KVAppsFlyerUtils.startInRoomOver30MinTimer();
  expect([await tick(), await tick(), await tick()]).toEqual([
    [0, 1800],
    [1, -100_000_000],
    [1, -100_000_000],
  ]);
  // A new day sets the seconds to 0, and that tick adds nothing yet.
  vi.setSystemTime(new Date("2026-03-02T12:00:00"));
  KVAppsFlyerUtils.startInRoomOver30MinTimer();
  expect(await tick()).toEqual([1, 0]);
});
