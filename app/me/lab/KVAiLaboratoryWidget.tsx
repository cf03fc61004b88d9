/*
 * Shows the voice settings of one laboratory object, which lives as long as the page. Switches and
 * the level picker call its methods, and the observer draws again from the changed fields; the
 * component keeps no state of its own.
 */
import { observer } from "mobx-react-lite";
import { HorizontalNumberPickerWidget } from "../../components/choices/HorizontalNumberPickerWidget";
import { KVPage } from "../../components/pages/KVPage";
import { RowGroup } from "../../components/rows/RowGroup";
import { SwitchRow } from "../../components/rows/SwitchRow";
import type { Page } from "../../core/navigation/PageStack";
import { getLocale } from "../../core/texts/KVLocale";
import { AiLaboratory } from "./AiLaboratory";
import styles from "./KVAiLaboratoryWidget.module.css";

/**
 * The laboratory is made here and not in draw, so that drawing again keeps the user's choices and
 * does not read the storage anew. Leaving the page disposes it, which sends the report.
 */
export function openAiLab({ inMeeting }: { inMeeting: boolean }): Page {
  const lab = new AiLaboratory(inMeeting);
  return { draw: () => <KVAiLaboratoryWidget lab={lab} />, dispose: () => lab.dispose() };
}

/**
 * Levels up to 3 get the low tip, 4 to 6 the middle one and those above 6 the high one. The
 * initial 9 thus shows the high tip.
 */
const tipFor = (level: number) =>
  getLocale(
    level <= 3
      ? "Meeting_ai_recommend_low_tips"
      : level <= 6
        ? "Meeting_ai_recommend_middle_tips"
        : "Meeting_ai_recommend_high_tips",
  );

const KVAiLaboratoryWidget = observer(function KVAiLaboratoryWidget({ lab }: { lab: AiLaboratory }) {
  const { isAiOpen, denoiseValue, isYoungerOpen } = lab;
  // The level section disappears while noise reduction is off, but the level stays in the
  // laboratory, so switching on again shows the same number. The picker's index is the level
  // itself, without an offset.
  return (
    <KVPage title={getLocale("Meeting_ai_laboratory")}>
      <RowGroup>
        <SwitchRow
          title={getLocale("Meeting_ai_noise_reduction")}
          value={isAiOpen}
          onChanged={(isOn) => lab.switchNoiseReduction(isOn)}
        />
        {isAiOpen && (
          <section className={styles.level}>
            <h2>{getLocale("Meeting_ai_noise_degree")}</h2>
            <p>{getLocale("Meeting_ai_recommend_message")}</p>
            <p>{tipFor(denoiseValue)}</p>
            <div className={styles.ruler}>
              <span>{getLocale("Meeting_ai_low_noise")}</span>
              <HorizontalNumberPickerWidget
                label={getLocale("Meeting_ai_noise_degree")}
                startIndex={denoiseValue}
                selectCallBack={(level) => lab.chooseLevel(level)}
              />
              <span>{getLocale("Meeting_ai_high_noise")}</span>
            </div>
            <strong>{denoiseValue}</strong>
          </section>
        )}
      </RowGroup>
      <RowGroup>
        <SwitchRow
          title={getLocale("Meeting_teen_model")}
          value={isYoungerOpen}
          onChanged={(isOn) => lab.switchYoungerMode(isOn)}
          explanation={getLocale("Meeting_teen_model_message")}
        />
      </RowGroup>
    </KVPage>
  );
});
