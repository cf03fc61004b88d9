import { observer } from "mobx-react-lite";
import { KVToast, type Toast } from "../../core/KVToast";
import { Waiting } from "../motion/Waiting";
import { Picture } from "../pictures/Picture";
import styles from "./ToastView.module.css";

const gravities = [styles.bottom, "", styles.top];

/** Shows the current toast above all pages. Screen readers announce it without moving the focus. */
export const ToastView = observer(function ToastView() {
  const { current: toast, takesTouches } = KVToast;
  return (
    <div role="status" className={takesTouches ? `${styles.layer} ${styles.blocking}` : styles.layer}>
      {toast && (
        <div className={`${styles.band} ${gravities[toast.gravity]}`}>
          <ToastContent toast={toast} />
        </div>
      )}
    </div>
  );
});

function ToastContent({ toast }: { toast: Toast }) {
  const { content, text, assetIcon, shouldAnim } = toast;
  if (content === "loading") return <Waiting isOverAll />;
  if (content !== "text") return content();
  return (
    <div className={shouldAnim ? `${styles.box} ${styles.rising}` : styles.box}>
      {assetIcon && <Picture name={assetIcon} size={36} />}
      {text}
    </div>
  );
}
