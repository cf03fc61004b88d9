import { Picture, type PictureProps } from "../pictures/Picture";
import styles from "./motion.module.css";

/** A picture that turns as long as something is under way. */
export function ImageOfRotation(picture: Omit<PictureProps, "className">) {
  return <Picture {...picture} className={styles.turning} />;
}
