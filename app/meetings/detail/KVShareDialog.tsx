import { observer } from "mobx-react-lite";
import { useRef } from "react";
import type { MeetingSummaryInfo } from "../../../protocol/generated/global_pb";
import { MainButton } from "../../components/buttons/MainButton";
import { DialogSlot } from "../../components/dialogs/DialogSlot";
import { OlvyDialog } from "../../components/dialogs/OlvyDialog";
import { KVScrollbar } from "../../components/lists/KVScrollbar";
import { invitationText } from "../../components/share/invitationText";
import { KVToast } from "../../core/KVToast";
import { unawaited } from "../../core/log/KVLogger";
import { usePushedPage } from "../../core/navigation/PageStackView";
import { getLocale } from "../../core/texts/KVLocale";
import { clipboard } from "../../platform/clipboard";
import styles from "./KVShareDialog.module.css";

const slot = new DialogSlot();

/** Shows the invitation to a meeting. The caller has copied it already. */
export function showShareAlert(meeting: MeetingSummaryInfo): void {
  const text = invitationText(meeting);
  slot.show(() =>
    OlvyDialog.show(() => <KVShareDialog text={text} />, {
      label: getLocale("Meeting_invting"),
      backgroundColor: "none",
      barrierColor: "#00000066",
      gravityAnimationEnable: true,
      margin: "20px 0",
    }),
  );
}

const KVShareDialog = observer(function KVShareDialog({ text }: { text: string }) {
  const page = usePushedPage();
  const words = useRef<HTMLParagraphElement>(null);
  const copy = async () => {
    if (await clipboard.write(text)) {
      page.remove();
      KVToast.show(getLocale("Meeting_copy_success"), { duration: 1 });
    } else {
      // The browser refused to copy. The text is selected, so the user can copy it.
      getSelection()?.selectAllChildren(words.current as Node);
    }
  };
  return (
    <div className={styles.dialog}>
      <h2>{getLocale("Meeting_invting")}</h2>
      <KVScrollbar className={styles.box}>
        <p ref={words}>{text}</p>
      </KVScrollbar>
      <MainButton height={40} onTap={() => unawaited(copy(), "TShare")}>
        {getLocale("Normal_copy")}
      </MainButton>
    </div>
  );
});
