import styles from "./buttons.module.css";
import type { ButtonProps } from "./KVBackgroundButton";

/** Text on a gradient from `colorB` at the left to `colorA` at the right. */
export function RadiusGradientButton({
  title,
  colorA,
  colorB,
  borderRadius,
  onTap,
  disabled,
  width,
  height,
  className = "",
}: Omit<ButtonProps, "label"> & { title: string; colorA: string; colorB: string; borderRadius: number }) {
  const background = disabled ? undefined : `linear-gradient(90deg, ${colorB}, ${colorA})`;
  return (
    <button
      type="button"
      className={`${styles.gradient} ${className}`}
      style={{ width, height, borderRadius, background }}
      disabled={disabled}
      onClick={onTap}
    >
      {title}
    </button>
  );
}
