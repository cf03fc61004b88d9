import { buildFacts } from "../../protocol/build";
import { isValueMap } from "../../protocol/values";
import type { Presence } from "./Presence";
import type { ServiceLink } from "./ServiceLink";

/** Proves once, to the media signalling, who joins. A guest's token does that too. */
export async function mediaTicket(link: ServiceLink, { signIn }: Presence): Promise<string> {
  if (signIn && "guest" in signIn) return String(signIn.guest.token);
  const answer = await link.call("portix_acctra", "getOptWithParameters", { appId: buildFacts.appId });
  return isValueMap(answer) ? String(answer.opt) : "";
}
