import { CustomSwitch } from "../choices/CustomSwitch";
import { ItemDetail } from "./ItemDetail";
import styles from "./SwitchRow.module.css";

interface SwitchRowProps {
  title: string;
  value: boolean;
  /** Gets the new value. */
  onChanged: (value: boolean) => void;
  /** What the switch does, in more words. */
  explanation?: string;
}

/** A row of a form with a switch. */
export function SwitchRow({ title, value, onChanged, explanation }: SwitchRowProps) {
  return (
    <>
      <ItemDetail title={title}>
        <CustomSwitch value={value} onChanged={onChanged} label={title} />
      </ItemDetail>
      {explanation && <p className={styles.explanation}>{explanation}</p>}
    </>
  );
}
