import { fromLinkBase64 } from "../../../protocol/base64";
import { siteOrigin } from "../../platform/address";
import { clipboard } from "../../platform/clipboard";
import { KVLogger } from "../log/KVLogger";
import { KVShareReport } from "./KVShareReport";

/**
 * Reports whoever came back by somebody's personal share link. The id is that link in URL-safe Base64. Answers whether it
 * was one.
 */
export function reportShareId(shareId: string): boolean {
  const link = decoded(shareId);
  if (!link?.startsWith(`${siteOrigin()}/share`)) return false;
  const shareUid = new URLSearchParams(link.split("?")[1]).get("shareuid") ?? "";
  KVLogger.logInfo(`shareUid:${shareUid}, shareId:${link}`, "TShare");
  KVShareReport.reportComeback(shareUid, link);
  return true;
}

/** Looks once, soon after the start, for a share link that was copied. */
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
