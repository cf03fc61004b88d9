import { create, type DescMessage, fromBinary, toBinary } from "@bufbuild/protobuf";
import { allFunctions } from "../../protocol/catalogue";
import type { Value, ValueMap } from "../../protocol/values";

/** The answers by function name, without its prefix. Undefined simulates a lost connection. */
export type TestAnswers = Record<string, (request: never) => object | undefined | Promise<object | undefined>>;

/** For `sendRequestWithParameters` of a recording host: answers instead of the servers. */
export function testServer(answers: TestAnswers) {
  return async ({ mFunctionName, mRequestData }: ValueMap): Promise<Value> => {
    const name = String(mFunctionName);
    const called = allFunctions.get(name);
    const answer = answers[name.replace(/^vmtg(Mtgmgr|Grpmgr|Roommgr)/, "")];
    if (!called || !answer) throw new Error(`Nobody answers ${name}`);
    const fields = await answer(fromBinary(called.request, mRequestData as Uint8Array) as never);
    if (!fields) return { error: "The connection is lost", reqId: 0, sdkResCode: -1, srvResCode: 0 };
    const { response } = called;
    return { mResCode: 0, mResponseData: toBinary(response, create<DescMessage>(response, { ...fields })) };
  };
}
