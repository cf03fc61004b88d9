import { observer } from "mobx-react-lite";
import { useState } from "react";
import { MainButton } from "../../components/buttons/MainButton";
import { DialogSlot } from "../../components/dialogs/DialogSlot";
import { OlvyDialog } from "../../components/dialogs/OlvyDialog";
import { KVTextField } from "../../components/fields/KVTextField";
import { KVToast } from "../../core/KVToast";
import { usePushedPage } from "../../core/navigation/PageStackView";
import { getLocale } from "../../core/texts/KVLocale";
import styles from "./join.module.css";

const slot = new DialogSlot();

/** Asks for a meeting's password. Gives nothing when the user closes the dialog. */
export function askForPassword(): Promise<string | undefined> {
  return new Promise((resolve) => {
    slot.show(() =>
      OlvyDialog.show(() => <KVMeetingJoinPassWordAlertWidget onEntered={resolve} />, {
        label: getLocale("Meeting_need_pwd"),
        width: 300,
        borderRadius: 8,
        gravityAnimationEnable: true,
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
  const [password, setPassword] = useState("");
  const join = () => {
    if (!password) return KVToast.show(getLocale("Meeting_wrong_pwd"));
    onEntered(password);
    dialog.remove();
  };
  return (
    <div className={styles.password}>
      <h2>{getLocale("Meeting_need_pwd")}</h2>
      <KVTextField
        className={styles.passwordField}
        label={getLocale("Meeting_please_input_pwd")}
        hintText={getLocale("Meeting_please_input_pwd")}
        value={password}
        onChanged={setPassword}
        onFieldSubmitted={join}
        keyboardType="numeric"
        inputAction="go"
        allow={/\d/}
        maxLength={6}
        textAlign="center"
        needBottomLine
        autofocus
      />
      <MainButton onTap={join}>{getLocale("Sign_action_join")}</MainButton>
    </div>
  );
});
