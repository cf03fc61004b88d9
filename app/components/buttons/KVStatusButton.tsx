import { Picture, type PictureProps } from "../pictures/Picture";
import styles from "./buttons.module.css";
import type { ButtonProps } from "./KVBackgroundButton";
import { named } from "./named";

/** A button with a picture or a text, which fades while it is pressed. */
export function KVStatusButton({
  picture,
  imageSize,
  title,
  onTap,
  label,
  width,
  height,
  className = "",
  isChosen,
}: Omit<ButtonProps, "disabled"> & {
  picture?: PictureProps["name"];
  imageSize?: PictureProps["size"];
  title?: string;
  /** For one of several options: whether it is the chosen one. */
  isChosen?: boolean | undefined;
}) {
  return (
    <button
      type="button"
      className={`${styles.status} ${className}`}
      style={{ width, height }}
      onClick={onTap}
      {...named(label)}
      aria-pressed={isChosen}
    >
      {title ?? (picture && <Picture name={picture} size={imageSize} />)}
    </button>
  );
}
