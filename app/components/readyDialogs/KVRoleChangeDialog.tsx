import { getLocale } from "../../core/texts/KVLocale";
import { DialogSlot } from "../dialogs/DialogSlot";
import { OlvyDialog } from "../dialogs/OlvyDialog";
import styles from "./messages.module.css";

const slot = new DialogSlot();

/** A message to confirm. The next one replaces it. */
export const KVRoleChangeDialog = {
  show(message: string): void {
    slot.show(() =>
      OlvyDialog.show(
        () => (
          <div className={styles.message}>
            <p>{message}</p>
            <button type="button" onClick={() => slot.dismiss()}>
              {getLocale("determine")}
            </button>
          </div>
        ),
        { width: 250, borderRadius: 4, label: message },
      ),
    );
  },
};
