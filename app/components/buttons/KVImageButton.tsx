import { Picture } from "../pictures/Picture";
import type { PictureName } from "../pictures/pictures";
import styles from "./buttons.module.css";
import type { ButtonProps } from "./KVBackgroundButton";
import { named } from "./named";

/** Shows another picture while it is pressed. Both are loaded at once, so the first press shows no gap. */
export function KVImageButton({
  normalImage,
  pressedImage,
  onTap,
  label,
  description,
  disabled,
  width,
  height,
  className = "",
}: ButtonProps & {
  normalImage: PictureName;
  pressedImage: PictureName;
  label: string;
  /** For screen readers, what its name leaves open. */
  description?: string;
}) {
  return (
    <button
      type="button"
      className={`${styles.image} ${className}`}
      style={{ width, height }}
      disabled={disabled}
      onClick={onTap}
      {...named(label)}
      aria-description={description}
    >
      <Picture name={normalImage} />
      <Picture name={pressedImage} />
    </button>
  );
}
