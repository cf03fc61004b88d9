import type { ReactNode } from "react";
import { GlobalStatic } from "../../core/navigation/GlobalStatic";
import type { PushedPage } from "../../core/navigation/PageStack";
import { type DialogLook, DialogView } from "./DialogView";

/**
 * The way in which every dialog and sheet opens. It stands on a stack like a page, and what `show` gives back closes
 * this dialog and no other: `remove` may come at any time, also before the dialog was drawn or after it closed.
 */
export const OlvyDialog = {
  show(draw: () => ReactNode, look: DialogLook = {}, context = GlobalStatic.context): PushedPage {
    const { duration = 250, mayPop, dismissCallBack } = look;
    return context.push({
      overlay: true,
      exitTime: duration,
      draw: () => <DialogView look={look}>{draw()}</DialogView>,
      ...(mayPop && { mayPop }),
      ...(dismissCallBack && { dispose: dismissCallBack }),
    });
  },
};
