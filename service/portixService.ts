import { isValueMap, type ValueMap } from "../protocol/values";
import { answerFunction } from "./answerFunction";
import { untilMayAdd } from "./calls/counted";
import type { Methods } from "./calls/Method";
import { Refusal, type ResultCode } from "./ground/results";
import { languageOf } from "./rooms/Connection";
import { subscribe } from "./rooms/subscription";

const subscribed = { reqId: 0, mResCode: 0 };

function refused(code: ResultCode): ValueMap {
  return { error: new Refusal(code).message, reqId: 0, sdkResCode: 0, srvResCode: code };
}

/** What adds to a whiteboard. Whoever has drawn too much can still follow the board, and end it. */
const drawing = /^vmtgWhiteBoard(CreateSession|.*Page|.*Paint)$/;

/** Requests to the server functions. */
export const portixService: Methods = {
  async sendRequestWithParameters({ mFunctionName, mRequestData, mClientHeaders, mBusinessContext }, caller) {
    if (drawing.test(String(mFunctionName))) await untilMayAdd(caller, "strokes");
    if (isValueMap(mClientHeaders)) caller.connection.language = languageOf(mClientHeaders.lcid);
    const businessContext = typeof mBusinessContext === "string" ? mBusinessContext : "";
    const response =
      typeof mFunctionName === "string" && mRequestData instanceof Uint8Array
        ? answerFunction(mFunctionName, mRequestData, { ...caller, businessContext })
        : undefined;
    if (!response) return { error: "Unknown function", reqId: 0, sdkResCode: 0, srvResCode: -1 };
    return { mResponseData: response, mServerHeaders: {}, mResCode: 0 };
  },

  /** Only members of a room get its pushes. The id of the group is the room's number. */
  subscribeBroadcastWithParameters({ mUserGrps }, { service, connection }) {
    if (!connection.identity) return refused(3640002);
    const seat = service.rooms.seatOf(connection);
    return seat && subscribe(seat, mUserGrps) ? subscribed : refused(3630002);
  },

  /** A member has one group at most, so the arguments are ignored. */
  unsubscribeBroadcastWithParameters(_, { service, connection }) {
    delete service.rooms.seatOf(connection)?.member.hears.push;
    return subscribed;
  },
};
