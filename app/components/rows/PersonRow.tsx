import type { ReactNode } from "react";
import { Avatar } from "../pictures/Avatar";
import styles from "./PersonRow.module.css";

interface PersonRowProps {
  /** If it is empty, the row shows "--". */
  name: string;
  /** Stands behind the name and is never cut, as "(Me)". */
  nameMark?: string | undefined;
  /** Stands before the name, as "Host". */
  label?: string | undefined;
  secondLine?: string | undefined;
  /** The address of the portrait. */
  portrait: string | undefined;
  portraitSize?: number;
  /** Lies over the portrait. */
  overPortrait?: ReactNode;
  /** Stands before the portrait, as a check mark. */
  mark?: ReactNode;
  /** Pictures at the right. A tap on them counts for the row. */
  signs?: ReactNode;
  /** Buttons at the right, with actions of their own. */
  buttons?: ReactNode;
  /** Makes the whole row a button, except for its `buttons`. */
  onTap?: (() => void) | undefined;
  /** For rows that choose a person: whether he is chosen. */
  isChosen?: boolean | undefined;
  /** The row takes no taps. */
  disabled?: boolean;
  height?: number;
}

/** A person in a list. */
export function PersonRow({ buttons, onTap, isChosen, disabled = false, height = 60, ...person }: PersonRowProps) {
  const content = <Person {...person} />;
  return (
    <div className={styles.row} style={{ minHeight: height }}>
      {onTap ? (
        <button
          type="button"
          className={styles.press}
          {...(isChosen !== undefined && { role: "checkbox", "aria-checked": isChosen })}
          disabled={disabled}
          onClick={onTap}
        >
          {content}
        </button>
      ) : (
        <div className={styles.person}>{content}</div>
      )}
      {buttons && <div className={styles.buttons}>{buttons}</div>}
    </div>
  );
}

function Person({
  name,
  nameMark,
  label,
  secondLine,
  portrait,
  portraitSize = 44,
  overPortrait,
  mark,
  signs,
}: Omit<PersonRowProps, "buttons" | "onTap" | "isChosen" | "disabled" | "height">) {
  return (
    <>
      {mark}
      <span className={styles.portrait}>
        <Avatar url={portrait} size={portraitSize} standIn="base/icon_avatar" />
        {overPortrait && <span className={styles.over}>{overPortrait}</span>}
      </span>
      {label && <span className={styles.label}>{label}</span>}
      <span className={styles.words}>
        <span className={styles.name}>
          <bdi>{name || "--"}</bdi>
          {nameMark && <span>{nameMark}</span>}
        </span>
        {secondLine && <bdi className={styles.second}>{secondLine}</bdi>}
      </span>
      {signs && <span className={styles.signs}>{signs}</span>}
    </>
  );
}
