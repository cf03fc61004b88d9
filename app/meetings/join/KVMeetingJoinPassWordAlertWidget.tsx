import { observer } from "mobx-react-lite";
import { useRef, useState } from "react";
import { textLimits } from "../../../protocol/textLimits";
import { MainButton } from "../../components/buttons/MainButton";
import { DialogSlot } from "../../components/dialogs/DialogSlot";
import { OlvyDialog } from "../../components/dialogs/OlvyDialog";
import { KVTextField } from "../../components/fields/KVTextField";
import { usePushedPage } from "../../core/navigation/PageStackView";
import { getLocale } from "../../core/texts/KVLocale";
import styles from "./join.module.css";
import { readCopied } from "./readInvitation";

const slot = new DialogSlot();

/** Asks for a meeting's password. Undefined when the user closes the dialog. */
export function askForPassword(): Promise<string | undefined> {
  return new Promise((resolve) => {
    slot.show(() =>
      OlvyDialog.show(() => <KVMeetingJoinPassWordAlertWidget onEntered={resolve} />, {
        label: getLocale("Meeting_need_pwd"),
        width: 300,
        borderRadius: 8,
        gravityAnimationEnable: true,
        barrierColor: "#0006",
        dismissCallBack: () => resolve(undefined),
      }),
    );
  });
}

const KVMeetingJoinPassWordAlertWidget = observer(function KVMeetingJoinPassWordAlertWidget({
  onEntered,
}: {
  onEntered: (password: string) => void;
}) {
  const dialog = usePushedPage();
  const field = useRef<HTMLInputElement>(null);
  const [password, setPassword] = useState("");
  const [isMissing, setIsMissing] = useState(false);
  const type = (typed: string) => {
    setPassword(typed);
    setIsMissing(false);
  };
  const join = () => {
    setIsMissing(!password);
    // Keeps the keyboard open.
    if (!password) return field.current?.focus();
    onEntered(password);
    dialog.remove();
  };
  return (
    <div className={styles.password}>
      {/* Not a toast: it would cover the field. */}
      <h2 aria-live="polite" className={isMissing ? styles.wrong : undefined}>
        {getLocale(isMissing ? "Meeting_wrong_pwd" : "Meeting_need_pwd")}
      </h2>
      <KVTextField
        ref={field}
        className={styles.passwordField}
        label={getLocale("Meeting_please_input_pwd")}
        hintText={getLocale("Meeting_please_input_pwd")}
        value={password}
        onChanged={type}
        onAdded={(text) => {
          const { password } = readCopied(text) ?? {};
          if (password) type(password);
          return Boolean(password);
        }}
        onFieldSubmitted={join}
        keyboardType="numeric"
        inputAction="go"
        allow={/\d/}
        maxLength={textLimits.meetingPassword}
        textAlign="center"
        needBottomLine
        autofocus
      />
      <MainButton onTap={join}>{getLocale("Sign_action_join")}</MainButton>
    </div>
  );
});
