import { mayAct } from "../../core/ClickUtil";
import { loadLate } from "../../core/navigation/loadLate";
import type { TextKey } from "../../core/texts/KVLocaleEn";

const webPages = () => import("./KVWebView");

/** Opens one of the product's documents. Without a network, the user sees the text `offline`. */
export async function openDocument(url: string, offline: TextKey): Promise<void> {
  if (!mayAct({ offline })) return;
  const web = await loadLate(webPages);
  web?.openWebPage({ url });
}
