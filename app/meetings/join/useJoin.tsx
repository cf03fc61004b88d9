import { usePushedPage } from "../../core/navigation/PageStackView";
import type { JoinPageState } from "./JoinPageState";
import { askForPassword } from "./KVMeetingJoinPassWordAlertWidget";

/** Joins from the current page, and closes the page when it is no longer needed. */
export function useJoin(state: JoinPageState): () => void {
  const page = usePushedPage();
  return async () => {
    // Closes the keyboard.
    if (document.activeElement instanceof HTMLInputElement) document.activeElement.blur();
    if (await state.join(askForPassword)) page.remove();
  };
}
