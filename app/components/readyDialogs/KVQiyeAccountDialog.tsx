import { MainButton } from "../buttons/MainButton";
import { DialogSlot } from "../dialogs/DialogSlot";
import { OlvyDialog } from "../dialogs/OlvyDialog";
import styles from "./messages.module.css";

const slot = new DialogSlot();

interface AccountCard {
  title: string;
  /** What kind of number it is; left out where the title says it. */
  numType?: string;
  /** The number or address. */
  wxNumber: string;
  buttonTitle: string;
  onCaptureNumber: () => void;
}

/** Shows an account number or address with one action for it. The next card replaces it. */
export const KVQiyeAccountDialog = {
  show({ title, numType, wxNumber, buttonTitle, onCaptureNumber }: AccountCard): void {
    const capture = () => {
      onCaptureNumber();
      slot.dismiss();
    };
    slot.show(() =>
      OlvyDialog.show(
        () => (
          <div className={styles.card}>
            <h2>{title}</h2>
            <div className={numType ? styles.typedNumber : styles.number}>
              {numType && <p>{numType}</p>}
              <strong>{wxNumber}</strong>
            </div>
            <MainButton height={44} onTap={capture}>
              {buttonTitle}
            </MainButton>
          </div>
        ),
        { width: 280, borderRadius: 8, label: title },
      ),
    );
  },
};
