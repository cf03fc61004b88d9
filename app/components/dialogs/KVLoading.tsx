import { GlobalStatic } from "../../core/navigation/GlobalStatic";
import { getLocale } from "../../core/texts/KVLocale";
import { Waiting } from "../motion/Waiting";
import { DialogSlot } from "./DialogSlot";
import { OlvyDialog } from "./OlvyDialog";

const slot = new DialogSlot();

/** In milliseconds. */
const timeOut = 15_000;

/** Covers the screen while the app waits for an answer. */
export const KVLoading = {
  showLoading(context = GlobalStatic.context): void {
    slot.show(() => {
      const spinner = OlvyDialog.show(
        () => <Waiting />,
        {
          label: getLocale("Loading"),
          backgroundColor: "none",
          barrierColor: "none",
          barrierDismissible: false,
        },
        context,
      );
      setTimeout(() => spinner.remove(), timeOut);
      return spinner;
    });
  },

  dismiss: () => slot.dismiss(),
};
