import type { ValueMap } from "../../protocol/values";
import type { Caller, Service } from "../calls/Service";
import { mostSilent } from "../proofs/mostSilent";
import type { Connection, Identity } from "../rooms/Connection";
import { loseConnection } from "../rooms/presence/loseConnection";
import { leaveSeat } from "../rooms/seats";
import type { Account } from "../store/accounts";
import { forgetSignIn, type Revocation, rememberSignIn, revocationOf, revokeSignIns } from "../store/signIns";

const kickOffTexts = {
  /** The user has signed out in another tab or has another number, or the service does not know his sign-in. */
  1: { en_US: "Please log in again", zh_CN: "请重新登录" },
  100: { en_US: "Your account has signed in on another device", zh_CN: "您的账号已在其他设备登录" },
  101: { en_US: "Your password was changed, please log in again", zh_CN: "密码已修改，请重新登录" },
};

export function userFacts({ uid, nick, images, isNew }: Account): ValueMap {
  return { uid: Number(uid), isNewUser: isNew === 1, headerUrl: images, nickName: nick, gender: 0 };
}

/** Signs an account in on this device, and out on all others. Returns the secret that the device keeps. */
export function signIn({ service, connection }: Caller, { uid }: Account): string {
  const { device } = connection;
  endSignIns(service, uid, 100, { device });
  become(service, connection, { uid, guest: false, device });
  return rememberSignIn(service.store, uid, device);
}

/** Ends an account's sign-ins, except those of one device, and all its tickets. */
export function endSignIns(
  service: Service,
  uid: string,
  why: Revocation,
  but: { device?: string; connection?: Connection },
): void {
  revokeSignIns(service.store, uid, why, but.device);
  endTickets(service, uid);
  kickOff(service, uid, why, (other) => other === but.connection || other.identity?.device === but.device);
}

/** Signs a device out, with its other pages. Pages in a meeting stay signed in until it has ended. */
export function endSignIn(service: Service, { uid, device }: { uid: string; device: string }): void {
  forgetSignIn(service.store, uid, device);
  endTickets(service, uid);
  kickOff(service, uid, 1, (other) => other.identity?.device !== device || service.rooms.seatOf(other) !== undefined);
}

/** Signs out the open pages of sign-ins that `npm run renumber` has ended beside the running service. */
export function followSignIns(service: Service): void {
  const { connections, store } = service;
  const accounts = [...connections].flatMap(({ identity }) => (identity && !identity.guest ? [identity] : []));
  // In one transaction: each query of its own takes 0.3 ms, which would halt the service with hundreds of pages.
  const found = store.together(() =>
    accounts.map(({ uid, device }) => ({ uid, device, why: revocationOf(store, uid, device) })),
  );
  for (const { uid, device, why } of found) {
    if (!why) continue;
    endTickets(service, uid);
    kickOff(service, uid, why, (other) => other.identity?.device !== device);
  }
}

/** Otherwise a ticket from before the sign-out would still open the account. */
function endTickets({ tickets: { login, credit, binding, upload } }: Service, uid: string): void {
  for (const tickets of [login, credit]) tickets.end((owner) => owner === uid);
  binding.end((purpose) => "uid" in purpose && purpose.uid === uid);
  upload.end((purpose) => purpose.uid === uid);
}

/** From now on the connection belongs to this user. Its former user loses his seat. */
export function become(service: Service, connection: Connection, identity: Identity): void {
  if (connection.identity && connection.identity.uid !== identity.uid) signOut(service, connection);
  connection.identity = identity;
  limitPages(service, connection, identity);
}

/**
 * The pages that a user may have open. A script could fill the memory with more. Nobody has so many tabs: they would
 * take each other's places again and again, since a page that is cut off reconnects at once.
 */
const mostPages = 100;

/** Makes room for a new page, if possible not at the cost of one in a meeting. */
function limitPages({ connections, rooms }: Service, newest: Connection, { uid }: Identity): void {
  const others = [...connections].filter((one) => one !== newest && one.isOpen && one.identity?.uid === uid);
  if (others.length < mostPages) return;
  const outside = others.filter((one) => !rooms.seatOf(one));
  mostSilent(outside.length > 0 ? outside : others)?.end();
}

export function signOut({ rooms }: Service, connection: Connection): void {
  const seat = rooms.seatOf(connection);
  if (seat) leaveSeat(rooms, seat);
  connection.identity = undefined;
  connection.chatUid = undefined;
}

/** Signs an account out on all its connections but the spared ones, and tells them why. */
function kickOff(
  service: Service,
  uid: string,
  code: keyof typeof kickOffTexts,
  spare: (other: Connection) => boolean,
): void {
  for (const other of service.connections) {
    if (other.identity?.uid !== uid || other.identity.guest || spare(other)) continue;
    const broadcastData = { code, description: kickOffText(code, other) };
    other.send({ ch: "portix_acctra.event", d: { broadcastName: "kickOff", broadcastData } });
    // He goes on with his meeting, and his whiteboard, on the new device.
    if (code === 100) loseConnection(service.rooms, service, other, "signed in elsewhere");
    signOut(service, other);
  }
}

export function kickOffText(code: keyof typeof kickOffTexts, { language }: Connection): string {
  return kickOffTexts[code][language];
}
