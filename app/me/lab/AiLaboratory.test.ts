/*
 * Follows the voice settings through two visits against a recording host: one in a meeting, one
 * outside. The second visit reads what the first has stored.
 */
import { expect, test, vi } from "vitest";
import { KVIndexReport } from "../../core/reports/KVIndexReport";
import { connectHost } from "../../platform/channels/channels";
import { recordingHost } from "../../platform/channels/recordingHost";
import { AiLaboratory } from "./AiLaboratory";

test("a choice is stored at once, a late read does not undo it, and leaving sends one report", async () => {
  const host = recordingHost({ portixsonari: { switchAudioDenoise: 0, setAudioDenoiseMaskValue: 0 } });
  connectHost(host);
  const report = vi.spyOn(KVIndexReport, "reportAiLabBack").mockResolvedValue();
  const first = new AiLaboratory(true);
  // Chosen while the read begun by the constructor is still under way.
  first.chooseLevel(5);
  await host.settle();
  expect(first.denoiseValue).toBe(5);
  const asked = host.calls.filter(({ channel }) => channel === "portixsonari").map(({ args }) => args);
  // The level 5 reaches the host as 0.5, and the untouched switch is not sent.
  expect(asked).toEqual([{ value: 0.5 }]);

  // Settings are stored even if the page is never disposed.
  const second = new AiLaboratory(false);
  // A new laboratory starts at 9, so 5 can only come from storage.
  await expect.poll(() => second.denoiseValue).toBe(5);
  second.switchNoiseReduction(false);
  second.dispose();
  const choices = { isAiOpen: false, denoiseValue: 5, isYoungerOpen: true, source: 1 };
  // The first laboratory was not disposed, so the one report is the second's.
  expect(report).toHaveBeenCalledExactlyOnceWith(choices);
});
