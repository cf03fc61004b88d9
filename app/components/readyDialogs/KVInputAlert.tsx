import { observer } from "mobx-react-lite";
import { useState } from "react";
import { GlobalStatic } from "../../core/navigation/GlobalStatic";
import type { PushedPage } from "../../core/navigation/PageStack";
import { usePushedPage } from "../../core/navigation/PageStackView";
import { getLocale } from "../../core/texts/KVLocale";
import { isIOS } from "../../platform/device/platformKind";
import { standUpright } from "../../platform/frame/orientation";
import { Screen } from "../../platform/frame/Screen";
import { OlvyDialog } from "../dialogs/OlvyDialog";
import { KVTextField } from "../fields/KVTextField";
import styles from "./KVInputAlert.module.css";

interface InputDialog {
  /** The text to begin with; shown as a hint when it is deleted. */
  hintText?: string;
  /** Called at every change. */
  inputCallback?: (text: string) => void;
  /** Called instead of `inputCallback` when the clear button is tapped. */
  onClear?: () => void;
  /** Called when the bar has closed, for whatever reason. */
  onFinished?: () => void;
}

/** Slides a bar with a text field up from the bottom, above the keyboard. */
export const KVInputAlert = {
  /** In pixels, without the covered part at the frame's lower edge. */
  barHeight: 54,

  showInputDialog({ onFinished, ...input }: InputDialog, context = GlobalStatic.context): PushedPage {
    const turnBack = standUpright();
    const look = {
      label: getLocale("Control_text"),
      gravity: "bottom",
      gravityAnimationEnable: true,
      barrierColor: "#00000003",
      dismissCallBack() {
        turnBack();
        onFinished?.();
      },
    } as const;
    return OlvyDialog.show(() => <KVInputWidget {...input} />, look, context);
  },
};

const KVInputWidget = observer(function KVInputWidget({ hintText = "", inputCallback, onClear }: InputDialog) {
  const page = usePushedPage();
  const [text, setText] = useState(hintText);
  return (
    <div className={styles.bar} style={{ height: KVInputAlert.barHeight + Screen.bottomMargin }}>
      <KVTextField
        className={styles.field}
        value={text}
        hintText={hintText}
        label={getLocale("Control_text")}
        textAlign="left"
        inputAction="done"
        autofocus
        onChanged={(changed) => {
          setText(changed);
          inputCallback?.(changed);
        }}
        onClear={() => {
          setText("");
          onClear?.();
        }}
        onFieldSubmitted={(submitted) => {
          // Before the bar closes, because `onFinished` uses the last text.
          if (isIOS()) inputCallback?.(submitted);
          page.remove();
        }}
      />
      <button type="button" onClick={() => page.remove()}>
        {getLocale("Action_finish")}
      </button>
    </div>
  );
});
