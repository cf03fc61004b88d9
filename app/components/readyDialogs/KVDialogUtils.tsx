import { GlobalStatic } from "../../core/navigation/GlobalStatic";
import { getLocale } from "../../core/texts/KVLocale";
import { frame } from "../../platform/frame/frame";
import { isTouchDevice } from "../../platform/frame/fullScreen";
import { standUpright } from "../../platform/frame/orientation";
import { OlvyDialog } from "../dialogs/OlvyDialog";
import { KVModifyNameWidget, type NameDialog } from "./KVModifyNameWidget";

export const KVDialogUtils = {
  /** Asks for a screen name. Only the caller closes the dialog after a name was checked; the back key never does. */
  showModifyNick(
    { barrierDismissible = true, ...dialog }: NameDialog & { barrierDismissible?: boolean },
    context = GlobalStatic.context,
  ): void {
    const turnBack = standUpright();
    OlvyDialog.show(
      () => <KVModifyNameWidget {...dialog} />,
      {
        label: getLocale("Sign_login_nick"),
        isForm: true,
        width: 300,
        borderRadius: 8,
        barrierDismissible: barrierDismissible && (() => !hidesKeyboard()),
        mayPop: () => false,
        dismissCallBack: turnBack,
      },
      context,
    );
  },
};

/** On its side, a phone has little room above the keyboard: the first tap beside the dialog only hides the keyboard. */
function hidesKeyboard(): boolean {
  const { activeElement } = document;
  if (!(activeElement instanceof HTMLInputElement) || !isTouchDevice() || frame.width < frame.height) return false;
  activeElement.blur();
  return true;
}
