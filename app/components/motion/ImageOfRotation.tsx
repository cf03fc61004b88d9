import { Picture, type PictureProps } from "../pictures/Picture";
import styles from "./motion.module.css";

/** A rotating picture, for something that is in progress. */
export function ImageOfRotation(picture: Omit<PictureProps, "className">) {
  return <Picture {...picture} className={styles.turning} />;
}
