import { PortixSonari } from "../bridges/sonari/PortixSonari";
import { unawaited } from "./log/KVLogger";
import { LocalDataManager } from "./preferences/LocalDataManager";

/** Noise reduction for the user's own microphone. */
export const KVAIUtils = {
  /** Called when the microphone goes on or off. While it is on, the user's settings apply. */
  async handleAIDeduction(micOff: boolean): Promise<void> {
    if (micOff) {
      KVAIUtils.setAIDenoiseSwitch(false);
      return;
    }
    const settings = LocalDataManager.localDataManager;
    const level = await settings.getAIReductionLevel();
    KVAIUtils.setAIDenoiseSwitch(await settings.isAiReductionSwitchOpen());
    KVAIUtils.setAIDenoiseLevel(level);
  },

  setAIDenoiseSwitch(on: boolean): void {
    unawaited(PortixSonari.switchAudioDenoise({ enable: on }), "KVAIUtils");
  },

  /** From 0 to 10. */
  setAIDenoiseLevel(level: number): void {
    unawaited(PortixSonari.setAudioDenoiseMaskValue({ value: level / 10 }), "KVAIUtils");
  },
};
