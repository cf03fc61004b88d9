import { expect, test } from "vitest";
import { connectHost } from "../platform/channels/channels";
import { recordingHost } from "../platform/channels/recordingHost";
import { KVAIUtils } from "./KVAIUtils";
import { LocalDataManager } from "./preferences/LocalDataManager";

test("noise reduction follows the microphone and the user's settings", async () => {
  const host = recordingHost({ portixsonari: { switchAudioDenoise: 0, setAudioDenoiseMaskValue: 0 } });
  connectHost(host);
  const sent = async (micOff: boolean) => {
    host.calls.length = 0;
    await KVAIUtils.handleAIDeduction(micOff);
    await host.settle();
    return host.calls.filter(({ channel }) => channel === "portixsonari").map(({ args }) => args);
  };

  expect(await sent(false)).toEqual([{ enable: true }, { value: 0.9 }]);
  expect(await sent(true)).toEqual([{ enable: false }]);

  LocalDataManager.localDataManager.setAIReductionSwitch(false);
  LocalDataManager.localDataManager.setAIReductionLevel(3);
  expect(await sent(false)).toEqual([{ enable: false }, { value: 0.3 }]);
});
