import { useState } from "react";
import styles from "./Avatar.module.css";
import { Picture } from "./Picture";
import type { PictureName } from "./pictures";

interface AvatarProps {
  /** Empty for whoever has no picture. */
  url: string | undefined;
  size: number;
  /** Shown while the picture loads, and in place of one that does not. */
  standIn?: PictureName;
  className?: string;
}

/** A person's or a company's picture. It stands beside the name, so it says nothing itself. */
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
