import { isValueMap } from "../../protocol/values";
import { answerFunction } from "../functions/answerFunction";
import type { Methods } from "./Method";

/** Requests to the server functions. */
export const portixService: Methods = {
  sendRequestWithParameters({ mFunctionName, mRequestData, mClientHeaders }, caller) {
    if (isValueMap(mClientHeaders)) caller.connection.language = mClientHeaders.lcid === "zh_CN" ? "zh_CN" : "en_US";
    const response =
      typeof mFunctionName === "string" && mRequestData instanceof Uint8Array
        ? answerFunction(mFunctionName, mRequestData, caller)
        : undefined;
    if (!response) return { error: "Unknown function", reqId: 0, sdkResCode: 0, srvResCode: -1 };
    return { mResponseData: response, mServerHeaders: {}, mResCode: 0 };
  },
};
