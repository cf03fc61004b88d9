import { KVLogger } from "../../core/log/KVLogger";
import { TallyoInit } from "../../core/reports/TallyoInit";
import { getLocale } from "../../core/texts/KVLocale";
import { barText } from "../../session/barText";
import { type GetTokenRsp, KVAnonymousModel } from "../../session/KVAnonymousModel";
import { UserModel } from "../../session/UserModel";

/** Signs in with an identity for this device. Answers why not. */
export async function signInAsGuest(signal?: AbortSignal): Promise<string | undefined> {
  const identity = await getIdentity();
  // The user may be signed in with an account by now.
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
