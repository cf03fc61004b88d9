import { usePushedPage } from "../../core/navigation/PageStackView";
import type { JoinPageState } from "./JoinPageState";
import { askForPassword } from "./KVMeetingJoinPassWordAlertWidget";

/** Joins from the page on which the view stands, and closes the page when it has served its purpose. */
export function useJoin(state: JoinPageState): () => void {
  const page = usePushedPage();
  return async () => {
    // Puts the keyboard away.
    if (document.activeElement instanceof HTMLInputElement) document.activeElement.blur();
    if (await state.join(askForPassword)) page.remove();
  };
}
