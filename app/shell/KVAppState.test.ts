import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { KVToast } from "../core/KVToast";
import { LocalDataManager } from "../core/preferences/LocalDataManager";
import { LocalStorage } from "../core/preferences/LocalStorage";
import { KVAppState } from "./KVAppState";

vi.mock("./home/homeTabs", () => ({ homeTabs: [], showTab() {} }));

beforeEach(() => KVToast.loadingDismiss());
afterEach(() => vi.useRealTimers());

test.each([
  ["a new user", true, null, true],
  ["a user who accepted the terms but never signed in", false, null, true],
  ["a user who has signed out", false, 0, true],
  ["a signed-in user", false, 7, false],
])("%s sees the entry page: %s", async (_, isPending, uid, isShowLogin) => {
  vi.spyOn(LocalDataManager.localDataManager, "shouldShowPrivacyAlert").mockResolvedValue(isPending);
  if (uid === null) await LocalStorage.remove("kLastLoginedUidKey");
  else await LocalStorage.setInt("kLastLoginedUidKey", uid);
  const state = new KVAppState();
  await state.chooseScreen();
  expect(state.isShowLogin).toBe(isShowLogin);
});

test("a second press within a second leaves the app", () => {
  vi.useFakeTimers();
  const state = new KVAppState();
  const press = (after: number) => {
    vi.advanceTimersByTime(after);
    return state.mayLeave();
  };
  expect([press(0), press(1200), press(1200), press(900)]).toEqual([false, false, false, true]);
  expect(KVToast.current?.text).toBeTruthy();
});
