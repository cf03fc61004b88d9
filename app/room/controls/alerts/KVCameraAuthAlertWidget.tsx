import { observer } from "mobx-react-lite";
import { useState } from "react";
import { KVCheckBox } from "../../../components/choices/KVCheckBox";
import { OlvyDialog } from "../../../components/dialogs/OlvyDialog";
import { unawaited } from "../../../core/log/KVLogger";
import type { PageStack, PushedPage } from "../../../core/navigation/PageStack";
import { usePushedPage } from "../../../core/navigation/PageStackView";
import { LocalStorage } from "../../../core/preferences/LocalStorage";
import { getLocale } from "../../../core/texts/KVLocale";
import { cameraRefusedKey } from "../../core/configSelfState";
import styles from "./KVCameraAuthAlertWidget.module.css";

interface Answers {
  onCancel: () => void;
  onConfirm: () => void;
}

/** Asks whether the camera may start with the meeting. Only an answer closes it. */
export function showCameraAlert(answers: Answers, context: PageStack): PushedPage {
  return OlvyDialog.show(
    () => <KVCameraAuthAlertWidget {...answers} />,
    {
      label: getLocale("Room_open_camera"),
      width: 280,
      borderRadius: 8,
      barrierDismissible: false,
      mayPop: () => false,
    },
    context,
  );
}

const KVCameraAuthAlertWidget = observer(function KVCameraAuthAlertWidget({ onCancel, onConfirm }: Answers) {
  const page = usePushedPage();
  const [isLastTime, setIsLastTime] = useState(false);
  const answer = (callback: () => void) => () => {
    if (!page.isOpen) return;
    page.remove();
    if (isLastTime) {
      unawaited(LocalStorage.setBool(cameraRefusedKey, callback === onCancel), "Room");
      unawaited(LocalStorage.setBool("HumanAuthAlertDialog", false), "Room");
    }
    callback();
  };
  return (
    <div className={styles.alert}>
      <h2>{getLocale("Room_open_camera")}</h2>
      <p>{getLocale("Room_confirm_camera_on")}</p>
      <KVCheckBox isCheck={isLastTime} onChanged={setIsLastTime}>
        {getLocale("Room_not_ask_again")}
      </KVCheckBox>
      <div className={styles.buttons}>
        <button type="button" onClick={answer(onCancel)}>
          {getLocale("Room_not_open")}
        </button>
        <button type="button" onClick={answer(onConfirm)}>
          {getLocale("Room_open")}
        </button>
      </div>
    </div>
  );
});
