import { onTestFinished, vi } from "vitest";

/** Until the test ends no limit gives anything new, however long a busy machine takes. */
export function stopClock(): void {
  const clock = vi.spyOn(performance, "now").mockReturnValue(performance.now());
  onTestFinished(() => clock.mockRestore());
}
