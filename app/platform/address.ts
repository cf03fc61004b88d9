import { buildFacts } from "../../protocol/build";

const here = typeof location === "undefined" ? undefined : location;
const parameters = new URLSearchParams(here?.search);

/** One browser can hold several users: each profile of the address has stores of its own. */
export const profile = parameters.get("profile") || "main";

/** A setting of the build. On localhost `?host.name=value` replaces it; elsewhere a stranger's link could do that. */
export function setting(name: "platform" | "country"): string | undefined {
  const local = here?.hostname === "localhost" || here?.hostname === "127.0.0.1";
  return (local && parameters.get(`host.${name}`)) || buildFacts[name];
}

/** Where the product's other pages are. The service writes it into the page. */
export function siteOrigin(): string {
  return document.querySelector<HTMLMetaElement>('meta[name="site"]')?.content ?? "";
}
