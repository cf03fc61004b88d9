import { useState } from "react";
import styles from "./Avatar.module.css";
import { Picture } from "./Picture";
import type { PictureName } from "./pictures";

interface AvatarProps {
  /** Empty if there is no picture. */
  url: string | undefined;
  size: number;
  /** Shown while the picture loads, or if it fails to load. */
  standIn?: PictureName;
  className?: string;
}

/** A person's or a company's picture. The name stands beside it, so screen readers skip it. */
export function Avatar({ url, size, standIn = "base/icon_default_avatar", className = "" }: AvatarProps) {
  const [failed, setFailed] = useState<string>();
  return (
    <span className={`${styles.avatar} ${className}`} style={{ width: size, height: size }}>
      <Picture name={standIn} size={size} />
      {url && url !== failed && (
        <img src={url} alt="" loading="lazy" referrerPolicy="no-referrer" onError={() => setFailed(url)} />
      )}
    </span>
  );
}
