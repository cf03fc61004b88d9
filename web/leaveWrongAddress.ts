import { TabText } from "../app/platform/storage/TabText";

/** In milliseconds. A page that is back so soon was sent here by a proxy, and would never stop leaving. */
const soon = 10_000;

/**
 * Leads the user to the app's own address, with the rest of the link. The service refuses pages at any other one, such
 * as "www.". Returns whether the page leaves.
 */
export function leaveWrongAddress(): boolean {
  const { origin, href } = location;
  const own = document.querySelector<HTMLMetaElement>('meta[name="app"]')?.content;
  if (!own || own === origin) return false;
  const leftAt = new TabText("leftWrongAddress");
  if (Date.now() - Number(leftAt.text) < soon) return false;
  leftAt.text = String(Date.now());
  location.replace(own + href.slice(origin.length));
  return true;
}
