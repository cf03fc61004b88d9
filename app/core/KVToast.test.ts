import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { KVToast } from "./KVToast";

beforeEach(() => {
  vi.useFakeTimers();
  KVToast.loadingDismiss();
});

afterEach(() => {
  vi.runAllTimers();
  vi.useRealTimers();
});

test("a new toast replaces the last one and stays for its own duration", () => {
  KVToast.show("Saved", { duration: 1 });
  vi.advanceTimersByTime(900);
  KVToast.show("Sent");
  vi.advanceTimersByTime(1900);
  expect(KVToast.current).toMatchObject({ text: "Sent", gravity: 1, shouldIgnore: true });
  vi.advanceTimersByTime(100);
  expect(KVToast.current).toBeUndefined();
});

test("a text replaces the spinner that blocked touches", () => {
  KVToast.showLoading();
  expect(KVToast.current).toMatchObject({ content: "loading", shouldIgnore: false });
  KVToast.show("No network");
  expect(KVToast.current).toMatchObject({ content: "text", text: "No network" });
});

test("work that the user waits for blocks touches, and shows a spinner if it takes long", async () => {
  let finish = () => {};
  const waiting = KVToast.whileWaiting(new Promise<void>((resolve) => (finish = resolve)));
  const look = () => [KVToast.takesTouches, KVToast.current?.content];
  expect(look()).toEqual([true, undefined]);
  vi.advanceTimersByTime(300);
  expect(look()).toEqual([true, "loading"]);
  finish();
  await waiting;
  expect(look()).toEqual([false, undefined]);
  await KVToast.whileWaiting(Promise.resolve());
  expect(look()).toEqual([false, undefined]);
});

test("work that never ends gives the touches back after 100 seconds", () => {
  void KVToast.whileWaiting(new Promise(() => {}));
  vi.advanceTimersByTime(99_999);
  expect(KVToast.takesTouches).toBe(true);
  vi.advanceTimersByTime(1);
  expect([KVToast.takesTouches, KVToast.current]).toEqual([false, undefined]);
});

test("work in the background shows a spinner and blocks no touches", async () => {
  let finish = () => {};
  const work = new Promise<void>((resolve) => (finish = resolve));
  const waiting = KVToast.whileWaiting(work, { takesTouches: false });
  vi.advanceTimersByTime(300);
  expect([KVToast.takesTouches, KVToast.current?.content]).toEqual([false, "loading"]);
  finish();
  await waiting;
  expect(KVToast.current).toBeUndefined();
});

test("after a text during a long wait the spinner comes back, and touches stay blocked", async () => {
  let finish = () => {};
  const waiting = KVToast.whileWaiting(new Promise<void>((resolve) => (finish = resolve)));
  vi.advanceTimersByTime(300);
  KVToast.show("Press again to leave");
  expect([KVToast.takesTouches, KVToast.current?.text]).toEqual([true, "Press again to leave"]);
  vi.advanceTimersByTime(2000);
  expect(KVToast.current?.content).toBe("loading");
  finish();
  await waiting;
  expect([KVToast.takesTouches, KVToast.current]).toEqual([false, undefined]);
});

test("the nth waiting toast comes after n × 800 ms", () => {
  const shown: string[] = [];
  const look = (until: number) => {
    vi.advanceTimersByTime(until - Date.now());
    shown.push(`${until} ${KVToast.current?.text}`);
  };
  vi.setSystemTime(0);
  KVToast.showInQueue("A");
  look(100);
  KVToast.showInQueue("B");
  look(200);
  KVToast.showInQueue("C");
  for (const time of [899, 900, 1799, 1800]) look(time);
  expect(shown).toEqual(["100 A", "200 A", "899 A", "900 B", "1799 B", "1800 C"]);
});

test("at most five toasts wait, whatever a member's script sends", () => {
  for (let sent = 0; sent < 100; sent += 1) KVToast.showInQueue(String(sent));
  vi.advanceTimersByTime(5 * 800);
  expect(KVToast.current?.text).toBe("5");
  vi.advanceTimersByTime(3000);
  expect(KVToast.current).toBeUndefined();
});
