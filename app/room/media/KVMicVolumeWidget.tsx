import { Picture } from "../../components/pictures/Picture";
import type { PictureName } from "../../components/pictures/pictures";
import { getLocale } from "../../core/texts/KVLocale";
import styles from "./KVMicVolumeWidget.module.css";

/** An open microphone, filled according to the volume. */
export function KVMicVolumeWidget({
  volume,
  size,
  isWhiteBackground = false,
}: {
  volume: number;
  size: number;
  isWhiteBackground?: boolean;
}) {
  // In lists, it is as small as the signs of closed devices.
  const className = isWhiteBackground ? styles.inList : undefined;
  const name = micVolumePicture(volume, isWhiteBackground);
  return <Picture name={name} size={size} alt={getLocale("Meeting_micro_on")} className={className} />;
}

export function micVolumePicture(volume: number, isWhiteBackground = false): PictureName {
  if (volume <= 0) return isWhiteBackground ? "livingRoom/micVolumn/mic-00-forWhiteBg" : "livingRoom/micVolumn/mic-00";
  const level = Math.min(8, Math.floor(volume / 10) + 1) as 1 | 2 | 3 | 4 | 5 | 6 | 7 | 8;
  return `livingRoom/micVolumn/mic-0${level}`;
}
