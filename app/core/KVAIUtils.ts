import { PortixSonari } from "../bridges/sonari/PortixSonari";
import { unawaited } from "./log/KVLogger";
import { LocalDataManager } from "./preferences/LocalDataManager";

/** Takes the noise out of the own microphone's sound. */
export const KVAIUtils = {
  /** Follows the microphone: with it on, the user's settings count. */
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
