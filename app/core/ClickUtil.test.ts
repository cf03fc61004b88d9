import { afterEach, expect, test, vi } from "vitest";
import { ClickUtil, mayAct } from "./ClickUtil";
import { KVToast } from "./KVToast";
import { NetUtil } from "./phone/NetUtil";

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

test("taps are ignored until a second has passed without one", () => {
  vi.useFakeTimers();
  const tapAfter = (pause: number) => {
    vi.advanceTimersByTime(pause);
    return ClickUtil.isFastClick("join");
  };
  expect([0, 300, 800, 999, 1000].map(tapAfter)).toEqual([false, true, true, true, false]);
  expect(ClickUtil.isFastClick("leave")).toBe(false);
});

test("without a network a toast says so, and the next tap is not ignored", () => {
  const toast = vi.spyOn(KVToast, "show");
  const network = vi.spyOn(NetUtil, "hasNetwork").mockReturnValue(false);
  const action = { offline: "Sign_bad_network", key: "start" } as const;
  expect(mayAct(action)).toBe(false);
  expect(toast).toHaveBeenCalledOnce();
  network.mockReturnValue(true);
  expect([mayAct(action), mayAct(action)]).toEqual([true, false]);
});
