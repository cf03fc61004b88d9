import styles from "./choices.module.css";

interface CustomSwitchProps {
  value: boolean;
  /** Gets the new value. The switch moves when the owner passes it back. */
  onChanged: (value: boolean) => void;
  /** What it switches. */
  label: string;
  disabled?: boolean;
}

export function CustomSwitch({ value, onChanged, label, disabled = false }: CustomSwitchProps) {
  return (
    <button
      type="button"
      role="switch"
      aria-checked={value}
      aria-label={label}
      className={styles.switch}
      disabled={disabled}
      onClick={() => onChanged(!value)}
    />
  );
}
