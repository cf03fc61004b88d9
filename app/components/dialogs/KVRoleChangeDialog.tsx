import { getLocale } from "../../core/texts/KVLocale";
import { DialogSlot } from "./DialogSlot";
import styles from "./messages.module.css";
import { OlvyDialog } from "./OlvyDialog";

const slot = new DialogSlot();

/** A message to confirm. The next one takes its place. */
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
