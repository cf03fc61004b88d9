import { observer } from "mobx-react-lite";
import { useEffect, useRef, useState } from "react";
import { KVEventBusUtils, KVSearchEventBus } from "../../core/events/KVEventBusUtils";
import { getLocale } from "../../core/texts/KVLocale";
import { standUpright } from "../../platform/frame/orientation";
import { leaveFocus } from "../buttons/leaveFocus";
import { Picture } from "../pictures/Picture";
import { ClearButton } from "./ClearButton";
import styles from "./KVSearchWidget.module.css";
import { pressEnter } from "./pressEnter";
import { useTextInput } from "./useTextInput";

interface KVSearchWidgetProps {
  hintText: string;
  onChanged?: (text: string) => void;
  /** The keyboard's search key was pressed. */
  onFieldSubmitted?: (text: string) => void;
  /** "Cancel" was tapped; the text is empty then. */
  onSearch?: (text: string) => void;
  /** The text was cleared, by the clear button or by a `KVSearchEventBus` event. */
  onClear?: () => void;
  /** Whether a text may be cleared while the box is not focused. */
  showClearButton?: boolean;
  maxLength?: number;
  className?: string | undefined;
}

/** The search box above lists. */
export const KVSearchWidget = observer(function KVSearchWidget(props: KVSearchWidgetProps) {
  const { hintText, onChanged, onFieldSubmitted, onSearch, onClear, showClearButton = true, maxLength = 20 } = props;
  const [text, setText] = useState("");
  const { field, handlers } = useTextInput<HTMLInputElement>({
    value: text,
    maxLength,
    onChanged(changed) {
      setText(changed);
      onChanged?.(changed);
    },
  });
  const clearText = () => {
    setText("");
    onClear?.();
  };
  const latest = useRef(clearText);
  latest.current = clearText;
  useEffect(() => KVEventBusUtils.on(KVSearchEventBus, () => latest.current()), []);

  const [isTyping, setTyping] = useState(false);
  useEffect(() => {
    if (!isTyping) return;
    const turnBack = standUpright();
    // Waits, so that a tap on a search result hits it before the frame turns.
    return () => void setTimeout(turnBack, 300);
  }, [isTyping]);

  const isSearching = showClearButton && text !== "";
  return (
    <search className={`${styles.search} ${isSearching ? styles.searching : ""} ${props.className ?? ""}`}>
      <div className={styles.box}>
        <Picture name="livingRoom/ic_search" size={[30, 27]} />
        <input
          {...handlers}
          ref={field}
          type="text"
          inputMode="search"
          enterKeyHint="search"
          autoComplete="off"
          aria-label={hintText}
          placeholder={hintText}
          onFocus={() => setTyping(true)}
          onBlur={() => setTyping(false)}
          onKeyDown={(event) => pressEnter(event, { inputAction: "search", onSubmit: onFieldSubmitted })}
        />
        <div className={styles.ends}>
          <ClearButton onTap={clearText} />
        </div>
      </div>
      <div className={styles.ends}>
        <button
          type="button"
          className={styles.cancel}
          {...leaveFocus}
          onClick={({ currentTarget }) => {
            currentTarget.blur();
            field.current?.blur();
            onSearch?.("");
          }}
        >
          {getLocale("Cancel")}
        </button>
      </div>
    </search>
  );
});
