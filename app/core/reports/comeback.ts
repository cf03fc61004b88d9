import { fromLinkBase64 } from "../../../protocol/base64";
import { siteOrigin } from "../../platform/address";
import { clipboard } from "../../platform/clipboard";
import { KVLogger } from "../log/KVLogger";
import { KVShareReport } from "./KVShareReport";

/**
 * Reports that the user came back by another user's share link. The id is that link in URL-safe Base64. Returns whether
 * it was a share link.
 */
export function reportShareId(shareId: string): boolean {
  const link = decoded(shareId);
  if (!link?.startsWith(`${siteOrigin()}/share`)) return false;
  const shareUid = new URLSearchParams(link.split("?")[1]).get("shareuid") ?? "";
  KVLogger.logInfo(`shareUid:${shareUid}, shareId:${link}`, "TShare");
  KVShareReport.reportComeback(shareUid, link);
  return true;
}

/** Checks the clipboard for a share link once, soon after the start. */
export function comebackReport(): void {
  setTimeout(async () => {
    if (reportShareId(await clipboard.read())) await clipboard.write("");
  }, 3000);
}

function decoded(shareId: string): string | undefined {
  try {
    return new TextDecoder("utf-8", { fatal: true }).decode(fromLinkBase64(shareId));
  } catch {
    KVLogger.logInfo("decode fail not base64String:", "TShare");
    return undefined;
  }
}
