/*
 * Holds three voice settings for a page to show and change. They start with defaults, and stored
 * values replace these once they have been read. A change goes first to the fields, then to
 * storage and, for noise reduction in a meeting, to the running audio. Disposal reports the final
 * values.
 */
import { makeAutoObservable } from "mobx";
import { KVAIUtils } from "../../core/KVAIUtils";
import { unawaited } from "../../core/log/KVLogger";
import { LocalDataManager } from "../../core/preferences/LocalDataManager";
import { LocalStorage } from "../../core/preferences/LocalStorage";
import { KVIndexReport } from "../../core/reports/KVIndexReport";

const tag = "KVAiLaboratoryWidget";
const teenagerKey = "switch_teenager_mode_key";
const settings = LocalDataManager.localDataManager;

interface Choices {
  isAiOpen: boolean;
  /** From 0 to 10. */
  denoiseValue: number;
  isYoungerOpen: boolean;
}

/** The user's settings for his voice. Each change is stored at once, and in a meeting it takes effect at once. */
export class AiLaboratory implements Choices {
  isAiOpen = true;
  denoiseValue = 9;
  isYoungerOpen = true;
  /**
   * Names of the settings changed by the user since the start; load leaves these alone.
   */
  private readonly touched = new Set<string>();

  constructor(private readonly inMeeting: boolean) {
    makeAutoObservable(this, {}, { name: "AiLaboratory", deep: false });
    unawaited(this.load(), tag);
  }

  switchNoiseReduction(isAiOpen: boolean): void {
    this.choose({ isAiOpen });
    settings.setAIReductionSwitch(isAiOpen);
    if (this.inMeeting) KVAIUtils.setAIDenoiseSwitch(isAiOpen);
  }

  chooseLevel(denoiseValue: number): void {
    this.choose({ denoiseValue });
    settings.setAIReductionLevel(denoiseValue);
    if (this.inMeeting) KVAIUtils.setAIDenoiseLevel(denoiseValue);
  }

  switchYoungerMode(isYoungerOpen: boolean): void {
    this.choose({ isYoungerOpen });
    unawaited(LocalStorage.setBool(teenagerKey, isYoungerOpen), tag);
  }

  dispose(): void {
    const { isAiOpen, denoiseValue, isYoungerOpen, inMeeting } = this;
    KVIndexReport.reportAiLabBack({ isAiOpen, denoiseValue, isYoungerOpen, source: inMeeting ? 2 : 1 });
  }

  private async load(): Promise<void> {
    // If one read fails, none of the values is applied, and the fields keep what they have.
    const [isAiOpen, denoiseValue, isYoungerOpen] = await Promise.all([
      settings.isAiReductionSwitchOpen(),
      settings.getAIReductionLevel(),
      LocalStorage.getBool(teenagerKey, true),
    ]);
    // If the user picks 5 while the stored 9 is being read, denoiseValue is dropped here and the
    // other two are applied.
    const kept = Object.entries({ isAiOpen, denoiseValue, isYoungerOpen });
    // Settings that the user has changed meanwhile are newer.
    this.change(Object.fromEntries(kept.filter(([name]) => !this.touched.has(name))));
  }

  private choose(choice: Partial<Choices>): void {
    // Marked before the change, so a read that ends later cannot undo it.
    for (const name of Object.keys(choice)) this.touched.add(name);
    this.change(choice);
  }

  /**
   * MobX makes this method an action. load needs that, as the code after its await no longer runs
   * inside one.
   */
  private change(choices: Partial<Choices>): void {
    Object.assign(this, choices);
  }
}
