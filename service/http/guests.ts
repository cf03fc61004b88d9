import { tryLater } from "../../protocol/tryLater";
import { nameOf } from "../calls/Method";
import type { Service } from "../calls/Service";
import { callerAddress } from "../proofs/callerAddress";
import { Limit } from "../proofs/Limit";
import { addGuest, barredUntil, findGuest, type GuestToken, renewToken } from "../store/guests";
import { type Endpoint, readObject, sendObject } from "./exchange";

const refused = { rescode: 1 };

/** The app reads uids as numbers, and the end of a token in seconds from now. */
function issued({ uid, token, expires }: GuestToken): object {
  return { rescode: 0, uid: Number(uid), token, expire: Math.round((expires - Date.now()) / 1000) };
}

/**
 * Creates a guest, unless the device is barred. The limit stops a script, but lets several classes join at once: pupils
 * at home may share the network of their provider.
 */
export function newGuest({ store, settings }: Service): Endpoint {
  const given = new Limit(500, 50);
  return async (request, response) => {
    const { deviceid } = await readObject(request);
    const device = nameOf(deviceid);
    const unblocktime = barredUntil(store, device);
    if (unblocktime) sendObject(response, { rescode: 4, unblocktime });
    else if (!given.take(callerAddress(request, settings))) sendObject(response, { rescode: tryLater });
    else sendObject(response, issued(addGuest(store, device, settings.times.guestToken)));
  };
}

/**
 * A new token for a guest whose token is still valid. Each guest has a limit of his own, so that a pupil's script cannot
 * keep the others in his school from getting theirs.
 */
export function renewGuest({ store, settings }: Service): Endpoint {
  const renewed = new Limit(10, 1);
  return async (request, response) => {
    const uid = String((await readObject(request)).uid);
    const token = request.headers.authorization ?? "";
    if (findGuest(store, uid, token) && !renewed.take(uid)) return sendObject(response, { rescode: tryLater });
    const guest = renewToken(store, uid, token, settings.times.guestToken);
    sendObject(response, guest ? issued(guest) : refused);
  };
}
