import { idOf, type Methods, textOf } from "../calls/Method";
import type { Service } from "../calls/Service";
import { barredUntil, endTokens, findGuest, startToken } from "../store/guests";
import { become, signOut } from "./session";

/** Guests sign in with a uid and a token. */
export const guestMethods: Methods = {
  anonymousLogin({ uid, token }, { service, connection }) {
    const guest = findGuest(service.store, idOf(uid), textOf(token));
    // After this refusal, the app asks for a new guest, and learns until when the device is barred.
    if (!guest || barredUntil(service.store, guest.device))
      return { success: false, code: 1, message: "This token does not hold", data: null };
    startToken(service.store, idOf(uid), textOf(token));
    become(service, connection, { uid: idOf(uid), guest: true, device: guest.device, tokenEnds: guest.expires });
    return { success: true, code: 0, message: "", data: null };
  },

  anonymousLogout(_, { service, connection }) {
    const { identity } = connection;
    // After a time offline, the connection may already belong to an account.
    if (!identity?.guest) return null;
    endTokens(service.store, identity.uid);
    signOut(service, connection);
    return null;
  },
};

/** Tells guests to renew a token that ends soon, once for each token. */
export function remindGuests({ connections, settings }: Service): void {
  const soon = Date.now() + settings.times.guestTokenWarning * 1000;
  for (const connection of connections) {
    const { identity } = connection;
    if (!identity?.tokenEnds || identity.tokenEnds > soon) continue;
    connection.identity = { ...identity, tokenEnds: undefined };
    connection.send({ ch: "portix_acctra.event", d: { broadcastName: "refreshToken", broadcastData: {} } });
  }
}
