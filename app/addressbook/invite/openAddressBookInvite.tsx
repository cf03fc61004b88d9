/*
 * Builds the page around one model, which lives as long as the page and gives its list to the
 * caller at the end.
 */
import type { Doors } from "../../core/navigation/doors";
import type { Page } from "../../core/navigation/PageStack";
import { NetUtil } from "../../core/phone/NetUtil";
import { KVAddressBook } from "../book/KVAddressBook";
import { KVAddressBookInviteModel } from "./KVAddressBookInviteModel";
import { KVAddressBookInviteWidgetIndex } from "./KVAddressBookInviteWidgetIndex";

/** The page that selects colleagues for a meeting. */
export function openAddressBookInvite({ onClosed, ...meeting }: Doors["addressBookInvite"]): Page {
  const model = new KVAddressBookInviteModel(meeting);
  void KVAddressBook.loadAddressBook();
  // Network changes load the book again, so a page opened offline can still get its people.
  const stop = NetUtil.listenNetworkStatus(() => void KVAddressBook.loadAddressBook());
  return {
    isForm: true,
    draw: () => <KVAddressBookInviteWidgetIndex model={model} />,
    // Wait for the answer, because `onClosed` reports its result.
    mayPop: () => !model.sending.isBusy,
    // Reports the list however the page was closed, even without a confirmation.
    dispose() {
      stop();
      onClosed?.(model.invited);
    },
  };
}
