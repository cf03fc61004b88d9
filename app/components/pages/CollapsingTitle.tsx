import { observer } from "mobx-react-lite";
import { type ReactNode, useCallback, useState } from "react";
import styles from "./CollapsingTitle.module.css";

/** Beyond this offset of the list the title is small. */
const largeUpTo = 40;

interface CollapsingTitleProps {
  title: string;
  /** Draws the list below, which must call `onScroll`. */
  children: (onScroll: (offset: number) => void) => ReactNode;
  /** The large title's background fades into the grey of a list. */
  fades?: boolean;
}

/** A page whose title is large at the left, and small in the middle once its list is scrolled. */
export const CollapsingTitle = observer(function CollapsingTitle(props: CollapsingTitleProps) {
  const { title, children, fades = false } = props;
  const [isSmall, setSmall] = useState(false);
  const onScroll = useCallback((offset: number) => setSmall(offset > largeUpTo), []);
  return (
    <div className={styles.page}>
      <h1 className={`${styles.title} ${isSmall ? styles.small : fades ? styles.fading : ""}`}>{title}</h1>
      <div className={styles.list}>{children(onScroll)}</div>
    </div>
  );
});
