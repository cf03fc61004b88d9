/*
 * Lists the ways to reach support, one row each, and copies a row's address when it is tapped. The
 * rows and the card shown after copying both take their texts from the same table, so a new
 * channel needs only a new entry there.
 */
import { observer } from "mobx-react-lite";
import { buildFacts } from "../../../protocol/build";
import { KVPage } from "../../components/pages/KVPage";
import { KVQiyeAccountDialog } from "../../components/readyDialogs/KVQiyeAccountDialog";
import { ItemDetail } from "../../components/rows/ItemDetail";
import { RowGroup } from "../../components/rows/RowGroup";
import { KVToast } from "../../core/KVToast";
import { KVLogger } from "../../core/log/KVLogger";
import type { Page } from "../../core/navigation/PageStack";
import { getLocale } from "../../core/texts/KVLocale";
import { clipboard } from "../../platform/clipboard";

export const openContactUs = (): Page => ({ draw: () => <KVContactUsPage /> });

/**
 * Apart from the address, the values are text keys, translated only when shown so that they follow
 * the language. The title is also the row's React key and must be unique.
 */
const channels = [
  {
    title: "Sign_wechat_title",
    card: "Sign_wechat_kestova",
    copied: "Sign_wechat_copied",
    address: "Kestova",
  },
  {
    title: "Sign_email_title",
    card: "Sign_email_kestova",
    copied: "Sign_email_copied",
    address: buildFacts.supportMailbox ?? "support@kestova.example",
  },
] as const;

/** Copies the address, then shows a card that confirms it. */
async function copy({ address, card, copied }: (typeof channels)[number]): Promise<void> {
  // The card says that the address was copied, so it must not appear when the clipboard refuses.
  // The refusal is only logged.
  if (!(await clipboard.write(address))) {
    KVLogger.logError("The browser lets nothing be copied", "KVContactUsPage");
    return;
  }
  // Both channels use this card, so wxNumber carries the mail address, too.
  KVQiyeAccountDialog.show({
    title: getLocale(card),
    wxNumber: address,
    buttonTitle: getLocale("Sign_Copied"),
    onCaptureNumber: () => KVToast.show(getLocale(copied), { duration: 1 }),
  });
}

/** How to contact the app's makers. */
const KVContactUsPage = observer(function KVContactUsPage() {
  return (
    <KVPage title={getLocale("Sign_my_contact_us")}>
      <RowGroup>
        {channels.map((channel) => (
          <ItemDetail
            key={channel.title}
            title={getLocale(channel.title)}
            value={channel.address}
            onTap={() => void copy(channel)}
          />
        ))}
      </RowGroup>
    </KVPage>
  );
});
