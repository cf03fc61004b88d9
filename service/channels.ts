import type { CallFrame } from "../protocol/frames";
import { isValueMap, type Value, type ValueMap } from "../protocol/values";
import { CallError, type Connection } from "./Connection";
import { answerFunction } from "./functions";
import type { Settings } from "./settings";

interface Context {
  connection: Connection;
  settings: Settings;
}

type Method = (args: ValueMap, context: Context) => Value | Promise<Value>;

const channels: Record<string, Record<string, Method>> = {
  portix_service: {
    sendRequestWithParameters(args, context) {
      const { mFunctionName, mRequestData } = args;
      const response =
        typeof mFunctionName === "string" && mRequestData instanceof Uint8Array
          ? answerFunction(mFunctionName, mRequestData, context)
          : undefined;
      if (!response) return { error: "Unknown function", reqId: 0, sdkResCode: 0, srvResCode: -1 };
      return { mResponseData: response, mServerHeaders: {}, mResCode: 0 };
    },
  },
};

/** Finds what answers a call. */
export function answerCall(
  connection: Connection,
  { ch, m, a }: CallFrame,
  settings: Settings,
): Value | Promise<Value> {
  const methods = Object.hasOwn(channels, ch) ? channels[ch] : undefined;
  const method = methods && Object.hasOwn(methods, m) ? methods[m] : undefined;
  if (!method) throw new CallError("missing", `No method "${m.slice(0, 64)}" on the channel "${ch.slice(0, 64)}"`);
  return method(isValueMap(a) ? a : {}, { connection, settings });
}
