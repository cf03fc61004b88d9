import { expect, onTestFinished, test, vi } from "vitest";
import { PageStack } from "../../core/navigation/PageStack";
import { KVLoading } from "./KVLoading";

test("each spinner closes 15 seconds after it was shown", () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const stack = new PageStack();
  KVLoading.showLoading(stack);
  vi.advanceTimersByTime(10_000);
  KVLoading.dismiss();
  KVLoading.showLoading(stack);
  vi.advanceTimersByTime(14_999);
  expect(stack.pages).toHaveLength(1);
  vi.advanceTimersByTime(1);
  expect(stack.pages).toHaveLength(0);
});
