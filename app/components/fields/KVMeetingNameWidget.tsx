import { textLimits } from "../../../protocol/textLimits";
import { KVToast } from "../../core/KVToast";
import { getLocale } from "../../core/texts/KVLocale";
import styles from "./KVMeetingNameWidget.module.css";
import { KVTextField } from "./KVTextField";

interface KVMeetingNameWidgetProps {
  name: string;
  onValueChanged: (name: string) => void;
}

/** The row for the name of a meeting or room. An existing name that is too long can still be shortened. */
export function KVMeetingNameWidget({ name, onValueChanged }: KVMeetingNameWidgetProps) {
  return (
    <KVTextField
      className={styles.name}
      label={getLocale("Meeting_topic")}
      hintText={getLocale("Meeting_input_meetingname")}
      value={name}
      onChanged={onValueChanged}
      maxLength={textLimits.meetingName}
      onOverflow={() => KVToast.show(getLocale("Meeting_name_max_length_tips"))}
      inputAction="done"
      textAlign="center"
    />
  );
}
