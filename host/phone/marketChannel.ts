import { KeptValues } from "../../app/platform/storage/KeptValues";

const kept = new KeptValues("host");
const ofThisVisit = new URLSearchParams(globalThis.location?.search).get("channel") ?? "";

/** The link or advertisement that brought the user here: `?channel=` of the first visit. */
export async function marketChannel(): Promise<string> {
  const known = await kept.get("market channel");
  if (typeof known === "string") return known;
  await kept.set("market channel", ofThisVisit);
  return ofThisVisit;
}
