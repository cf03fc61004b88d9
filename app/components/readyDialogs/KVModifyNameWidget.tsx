import { observer } from "mobx-react-lite";
import { useState } from "react";
import { longestNickname } from "../../../protocol/isNickname";
import { mayAct } from "../../core/ClickUtil";
import { KVToast, type ToastGravity } from "../../core/KVToast";
import type { PushedPage } from "../../core/navigation/PageStack";
import { usePushedPage } from "../../core/navigation/PageStackView";
import { OneAtATime } from "../../core/OneAtATime";
import { getLocale } from "../../core/texts/KVLocale";
import { checkNickNameIsValid } from "../../requests/checkNickNameIsValid";
import { MainButton } from "../buttons/MainButton";
import { KVTextField } from "../fields/KVTextField";
import styles from "./KVModifyNameWidget.module.css";

export interface NameDialog {
  defaultName: string;
  /** Gets a name that the server accepts. It uses the name, and may close the dialog. */
  onCheckNameIsValid: (name: string, dialog: PushedPage) => void | Promise<void>;
  /** Where the toast about a refused name appears. */
  toastGravity?: ToastGravity;
}

/** The body of the dialog that asks for a name. One name is checked at a time. */
export const KVModifyNameWidget = observer(function KVModifyNameWidget(props: NameDialog) {
  const { defaultName, onCheckNameIsValid, toastGravity = 1 } = props;
  const dialog = usePushedPage();
  const [name, setName] = useState(defaultName);
  const [checking] = useState(() => new OneAtATime());

  const check = async () => {
    if (!mayAct({ offline: "Sign_bad_network" })) return;
    const refusal = await checkNickNameIsValid(name);
    if (refusal) KVToast.show(refusal, { gravity: toastGravity });
    else await onCheckNameIsValid(name, dialog);
  };
  const finish = () => checking.run(check);
  return (
    <div className={styles.body}>
      <h2>{getLocale("User_input_screen_name")}</h2>
      <KVTextField
        className={styles.name}
        label={getLocale("User_input_screen_name")}
        value={name}
        onChanged={setName}
        maxLength={longestNickname}
        onOverflow={() => KVToast.show(getLocale("User_nick_name_maximal_message"), { gravity: toastGravity })}
        onFieldSubmitted={finish}
        inputAction="done"
        textAlign="center"
        needBottomLine
        autofocus
      />
      <MainButton isBusy={checking.isBusy} onTap={finish}>
        {getLocale("determine")}
      </MainButton>
    </div>
  );
});
