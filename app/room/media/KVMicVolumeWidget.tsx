import { Picture } from "../../components/pictures/Picture";
import type { PictureName } from "../../components/pictures/pictures";
import { getLocale } from "../../core/texts/KVLocale";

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
  return <Picture name={micVolumePicture(volume, isWhiteBackground)} size={size} alt={getLocale("Meeting_micro_on")} />;
}

export function micVolumePicture(volume: number, isWhiteBackground = false): PictureName {
  if (volume <= 0) return isWhiteBackground ? "livingRoom/micVolumn/mic-00-forWhiteBg" : "livingRoom/micVolumn/mic-00";
  const level = Math.min(8, Math.floor(volume / 10) + 1) as 1 | 2 | 3 | 4 | 5 | 6 | 7 | 8;
  return `livingRoom/micVolumn/mic-0${level}`;
}
