import { CustomSwitch } from "../choices/CustomSwitch";
import { ItemDetail } from "./ItemDetail";

interface SwitchRowProps {
  title: string;
  value: boolean;
  /** Hears the wanted value. */
  onChanged: (value: boolean) => void;
}

/** One row of a form with what it switches. */
export function SwitchRow({ title, value, onChanged }: SwitchRowProps) {
  return (
    <ItemDetail title={title}>
      <CustomSwitch value={value} onChanged={onChanged} label={title} />
    </ItemDetail>
  );
}
