import { KVLogger } from "../../core/log/KVLogger";
import { TallyoInit } from "../../core/reports/TallyoInit";
import { getLocale } from "../../core/texts/KVLocale";
import { barText } from "../../session/barText";
import { type GetTokenRsp, KVAnonymousModel } from "../../session/KVAnonymousModel";
import { keptGuest } from "../../session/keptLink";
import { UserModel } from "../../session/UserModel";

/** Signs in as the guest from before a reload, or as a new one. Returns the error text on failure. */
export async function signInAsGuest(signal?: AbortSignal): Promise<string | undefined> {
  const [formerUid, formerToken] = keptGuest.text.split(" ");
  if (formerUid && formerToken) {
    if (await UserModel.userModelStore.anonymousLogin(formerUid, formerToken)) return undefined;
    // The service has not answered. If it had refused him, he would no longer be stored.
    if (keptGuest.text) return getLocale("Sign_bad_network");
  }
  const identity = await getIdentity();
  // Meanwhile the user may have signed in with an account.
  signal?.throwIfAborted();
  const barred = barText(identity);
  if (barred) return barred;
  const { rescode, uid, token } = identity;
  const isSignedIn = rescode === 0 && uid && token && (await UserModel.userModelStore.anonymousLogin(uid, token));
  return isSignedIn ? undefined : getLocale("Login_anony_failed");
}

async function getIdentity(): Promise<GetTokenRsp> {
  try {
    return await KVAnonymousModel.getToken(await TallyoInit.deviceID());
  } catch (error) {
    KVLogger.logError(`No identity for a guest: ${error}`, "KVAnonymousJoinWidget");
    return {};
  }
}
