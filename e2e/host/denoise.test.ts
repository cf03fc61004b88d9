import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, test, vi } from "vitest";
import { openBrowser } from "../support/browser";
import { TestMeeting } from "../support/meeting";
import { patience } from "../support/patience";
import { writeSpeechFile } from "../support/speechFile";
import { startTestService } from "../support/testService";

test("noise is removed, the voice stays", async () => {
  const folder = mkdtempSync(join(tmpdir(), "kestova-speech-"));
  const file = join(folder, "speech.wav");
  writeSpeechFile(file);
  const service = await startTestService();
  const browser = await openBrowser(`--use-file-for-fake-audio-capture=${file}`);
  try {
    const meeting = new TestMeeting(service);
    const speaker = await meeting.enter(browser);
    const listener = await meeting.enter(browser);
    for (const member of [speaker, listener]) await member.join();
    await listener.hears("onRemoteAudioStopped", { uid: speaker.uid, stopped: false });
    const levels = async () => {
      await listener.page.waitForTimeout(1500);
      return listener.page.evaluate(() => window.member.levels(4.5));
    };
    const raw = await levels();
    const switched = await speaker.page.evaluate(() => performance.now());
    await speaker.call("switchAudioDenoise", { enable: true });
    await speaker.call("setAudioDenoiseMaskValue", { value: 1 });
    // On a busy machine the sound has gaps, which are noise, too. So it is measured more than once if necessary.
    await vi.waitFor(async () => {
      const clean = await levels();
      expect(clean.pause).toBeLessThan(raw.pause - 20);
      expect(Math.abs(clean.speech - raw.speech)).toBeLessThan(2);
    }, patience);
    // In a pause the speaker's own volume is 0, too.
    await speaker.hears("onCaptureVolumeIndication", { micVolume: 0 }, switched);
  } finally {
    await browser.close();
    await service.stop();
    rmSync(folder, { recursive: true });
  }
});
