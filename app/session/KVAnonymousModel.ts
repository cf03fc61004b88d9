import type { Value } from "../../protocol/values";
import { asId, asNumber, asText, recordOf } from "../bridges/wire/readers";
import { KVConfig } from "../core/KVConfig";
import { isIOS } from "../platform/device/platformKind";
import { KVHTTP } from "../requests/KVHTTP";

const readAnswer = recordOf({
  /** 0: success. 4: this device is blocked. */
  rescode: asNumber,
  uid: asId,
  token: asText,
  /** When the block ends, in milliseconds since 1970. */
  unblocktime: asNumber,
});
export type GetTokenRsp = ReturnType<typeof readAnswer>;

async function post(path: string, fields: object, headers?: Record<string, string>): Promise<GetTokenRsp> {
  const facts = { appid: Number(KVConfig.getAppID()), ...fields, traceId: traceId() };
  return readAnswer((await KVHTTP.post(path, facts, headers)) as Value);
}

function traceId(): string {
  return `${isIOS() ? "iOS" : "Android"}_${Math.floor(Math.random() * 10_000)}_${Date.now()}`;
}

/** Tokens for guests, who join meetings without an account. Each call rejects if no answer comes. */
export const KVAnonymousModel = {
  getToken: (deviceid: string) => post("/request-uid-token", { deviceid }),

  /** Replaces a token that is about to expire. The old token is the proof, as every member knows a guest's uid. */
  updateToken: (uid: string, token: string) =>
    post("/update-uid-token", { uid: Number(uid) }, { authorization: token }),
};
