import type { ReactNode } from "react";
import { GlobalStatic } from "../../core/navigation/GlobalStatic";
import type { PushedPage } from "../../core/navigation/PageStack";
import { type DialogLook, DialogView } from "./DialogView";

/**
 * Opens every dialog and sheet, as a page on a stack. `remove` of the returned page closes only this dialog. It may be
 * called at any time, also before the dialog is drawn or after it has closed.
 */
export const OlvyDialog = {
  show(draw: () => ReactNode, look: DialogLook = {}, context = GlobalStatic.context): PushedPage {
    const { duration = 250, isForm = false, mayPop, dismissCallBack } = look;
    return context.push({
      isForm,
      overlay: true,
      exitTime: duration,
      draw: () => <DialogView look={look}>{draw()}</DialogView>,
      ...(mayPop && { mayPop }),
      ...(dismissCallBack && { dispose: dismissCallBack }),
    });
  },
};
