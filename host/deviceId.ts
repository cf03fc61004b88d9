import { newId } from "../app/platform/newId";
import { KeptValues } from "../app/platform/storage/KeptValues";

const kept = new KeptValues("host");
let id: Promise<string> | undefined;

/**
 * A permanent id of this browser profile. The service uses it to bar guests and to notice sign-ins on other devices.
 */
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
