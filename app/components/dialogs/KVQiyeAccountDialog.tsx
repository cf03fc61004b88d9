import { DialogSlot } from "./DialogSlot";
import styles from "./messages.module.css";
import { OlvyDialog } from "./OlvyDialog";

const slot = new DialogSlot();

interface AccountCard {
  title: string;
  /** What kind of number it is; left out where the title says it. */
  numType?: string;
  /** The number or address. */
  wxNumber: string;
  buttonTitle: string;
  onCaptureNumber: () => void;
  height?: number;
}

/** Shows an account number or address with one thing to do with it. The next card takes its place. */
export const KVQiyeAccountDialog = {
  show({ title, numType, wxNumber, buttonTitle, onCaptureNumber, height = 250 }: AccountCard): void {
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
            <button type="button" onClick={capture}>
              {buttonTitle}
            </button>
          </div>
        ),
        { width: 280, height, borderRadius: 8, label: title },
      ),
    );
  },
};
