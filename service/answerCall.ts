import type { CallFrame } from "../protocol/frames";
import { isValueMap, type Value } from "../protocol/values";
import { codeMethods } from "./accounts/codeMethods";
import { guestMethods } from "./accounts/guestMethods";
import { signInMethods } from "./accounts/signInMethods";
import { countedMedia } from "./calls/counted";
import type { Methods } from "./calls/Method";
import type { Caller } from "./calls/Service";
import { chatMethods } from "./chat/chatMethods";
import { link } from "./link";
import { mediaMethods } from "./media/mediaMethods";
import { portixService } from "./portixService";
import { CallError } from "./rooms/Connection";

const channels = new Map<string, Methods>(
  Object.entries({
    link,
    media: countedMedia(mediaMethods),
    portix_acctra: { ...signInMethods, ...codeMethods, ...guestMethods },
    portix_chatto: chatMethods,
    portix_service: portixService,
  }),
);

/** Finds the method that a call names, and runs it. */
export function answerCall({ ch, m, a }: CallFrame, caller: Caller): Value | Promise<Value> {
  const methods = channels.get(ch);
  const method = methods && Object.hasOwn(methods, m) ? methods[m] : undefined;
  if (!method) throw new CallError("missing", `No method ${JSON.stringify(`${ch}.${m}`.slice(0, 100))}`);
  return method(isValueMap(a) ? a : {}, caller);
}
