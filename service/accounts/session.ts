import type { ValueMap } from "../../protocol/values";
import type { Caller, Service } from "../calls/Service";
import type { Connection, Identity } from "../rooms/Connection";
import { leaveSeat } from "../rooms/seats";
import type { Account } from "../store/accounts";
import { type Revocation, rememberSignIn, revokeSignIns } from "../store/signIns";

const kickOffTexts = {
  /** He has signed out in another tab, or the service has never known him. */
  1: { en_US: "Please log in again", zh_CN: "请重新登录" },
  100: { en_US: "Your account has signed in on another device", zh_CN: "您的账号已在其他设备登录" },
  101: { en_US: "Your password was changed, please log in again", zh_CN: "密码已修改，请重新登录" },
};

export function userFacts({ uid, nick, images }: Account, isNewUser = false): ValueMap {
  return { uid: Number(uid), isNewUser, headerUrl: images, nickName: nick, gender: 0 };
}

/** Signs an account in on this device; any other device is out. The answer is the secret that the device keeps. */
export function signIn({ service, connection }: Caller, { uid }: Account): string {
  const { device } = connection;
  kickOff(service, uid, 100, (other) => other.identity?.device === device);
  revokeSignIns(service.store, uid, 100, { device });
  become(service, connection, { uid, guest: false, device });
  return rememberSignIn(service.store, uid, device);
}

/** From now on the connection speaks for this user. Whoever it spoke for before loses his seat. */
export function become(service: Service, connection: Connection, identity: Identity): void {
  if (connection.identity && connection.identity.uid !== identity.uid) signOut(service, connection);
  connection.identity = identity;
}

export function signOut({ rooms }: Service, connection: Connection): void {
  const seat = rooms.seatOf(connection);
  if (seat) leaveSeat(rooms, seat);
  connection.identity = undefined;
  connection.chatUid = undefined;
}

/** Signs an account out wherever it is open, and says why. */
export function kickOff(service: Service, uid: string, code: Revocation, spare: (other: Connection) => boolean): void {
  for (const other of service.connections) {
    if (other.identity?.uid !== uid || other.identity.guest || spare(other)) continue;
    const broadcastData = { code, description: kickOffText(code, other) };
    other.send({ ch: "portix_acctra.event", d: { broadcastName: "kickOff", broadcastData } });
    signOut(service, other);
  }
}

export function kickOffText(code: keyof typeof kickOffTexts, { language }: Connection): string {
  return kickOffTexts[code][language];
}
