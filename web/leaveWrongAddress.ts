import { TabText } from "../app/platform/storage/TabText";

/** In milliseconds. A page that is back three times so soon was sent here by a proxy, and would never stop leaving. */
const soon = 30_000;
const name = "leftWrongAddress";

/**
 * Leads the user to the app's own address, with the rest of the link. The service refuses pages at any other one, such
 * as "www.". Returns whether the page leaves.
 */
export function leaveWrongAddress(): boolean {
  const { origin, href } = location;
  const own = document.querySelector<HTMLMetaElement>('meta[name="app"]')?.content;
  if (!own || own === origin) return false;
  const left = new TabText(name);
  const times = left.text.split(" ").filter((time) => Date.now() - Number(time) < soon);
  if (times.length > 2) return false;
  left.text = [...times, Date.now()].join(" ");
  // Where storage is forbidden, the browser still tells which address has led here.
  const isStored = new TabText(name).text !== "";
  if (!isStored && document.referrer.startsWith(`${origin}/`)) return false;
  location.replace(own + href.slice(origin.length));
  return true;
}
