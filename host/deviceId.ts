import { newId } from "../app/platform/newId";
import { KeptValues } from "../app/platform/storage/KeptValues";

const kept = new KeptValues("host");
let id: Promise<string> | undefined;

/** Names this profile of this browser for good. Barred guests and sign-ins from elsewhere are told apart by it. */
export function deviceId(): Promise<string> {
  id ??= readOrMake();
  return id;
}

async function readOrMake(): Promise<string> {
  const known = await kept.get("device id");
  if (typeof known === "string") return known;
  const fresh = newId();
  await kept.set("device id", fresh);
  return fresh;
}
