import { observer } from "mobx-react-lite";
import { useEffect, useRef } from "react";
import { MainButton } from "../../components/buttons/MainButton";
import { getLocale } from "../../core/texts/KVLocale";
import type { JoinPageState } from "./JoinPageState";
import styles from "./join.module.css";

interface JoinButtonProps {
  state: JoinPageState;
  text: "Sign_action_join" | "Sign_login_join";
  disabled?: boolean;
  onTap: () => void;
}

/** Starts the join, shows that it is under way, and says why it failed. */
export const JoinButton = observer(function JoinButton({ state, text, disabled = false, onTap }: JoinButtonProps) {
  const { isJoining, refusal } = state;
  const reason = useRef<HTMLParagraphElement>(null);
  // In landscape the reason may be below the visible area.
  useEffect(() => {
    if (refusal) reason.current?.scrollIntoView({ block: "nearest" });
  }, [refusal]);
  return (
    <div className={styles.button}>
      <MainButton disabled={disabled} isBusy={isJoining} onTap={onTap}>
        {getLocale(text)}
      </MainButton>
      <p ref={reason} role="alert" className={styles.refusal}>
        {refusal}
      </p>
    </div>
  );
});
