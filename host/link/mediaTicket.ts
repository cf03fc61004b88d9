import { buildFacts } from "../../protocol/build";
import { isValueMap } from "../../protocol/values";
import type { Presence } from "./Presence";
import type { ServiceLink } from "./ServiceLink";

/** A one-time proof for the media signalling of who joins. For a guest it is the guest's token. */
export async function mediaTicket(link: ServiceLink, { signIn }: Presence): Promise<string> {
  if (signIn && "guest" in signIn) return String(signIn.guest.token);
  const answer = await link.call("portix_acctra", "getOptWithParameters", { appId: buildFacts.appId });
  return isValueMap(answer) ? String(answer.opt) : "";
}
