import type { CallFrame } from "../../protocol/frames";
import { isValueMap, type Value } from "../../protocol/values";
import { codeMethods } from "../accounts/codeMethods";
import { guestMethods } from "../accounts/guestMethods";
import { signInMethods } from "../accounts/signInMethods";
import { chatMethods } from "../chat/chatMethods";
import { CallError } from "../connections/Connection";
import { mediaMethods } from "../media/mediaMethods";
import type { Caller } from "../Service";
import { link } from "./link";
import type { Methods } from "./Method";
import { portixService } from "./portixService";

const channels = new Map<string, Methods>(
  Object.entries({
    link,
    media: mediaMethods,
    portix_acctra: { ...signInMethods, ...codeMethods, ...guestMethods },
    portix_chatto: chatMethods,
    portix_service: portixService,
  }),
);

/** Finds what answers a call. */
export function answerCall({ ch, m, a }: CallFrame, caller: Caller): Value | Promise<Value> {
  const methods = channels.get(ch);
  const method = methods && Object.hasOwn(methods, m) ? methods[m] : undefined;
  if (!method) throw new CallError("missing", `No method ${JSON.stringify(`${ch}.${m}`.slice(0, 100))}`);
  return method(isValueMap(a) ? a : {}, caller);
}
