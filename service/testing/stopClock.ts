import { onTestFinished, vi } from "vitest";

/** Stops the clock of all limits until the test ends, so that a slow machine does not change what they allow. */
export function stopClock(): void {
  const clock = vi.spyOn(performance, "now").mockReturnValue(performance.now());
  onTestFinished(() => clock.mockRestore());
}
