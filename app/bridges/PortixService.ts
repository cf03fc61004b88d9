import { isValueMap, type ValueMap } from "../../protocol/values";
import { methodChannel } from "../platform/channels/channels";
import { hearEvents } from "./wire/hearEvents";
import { id } from "./wire/kinds";
import { asBytes, asMap, asText } from "./wire/readers";

/** No answer came: the SDK, the way to the service or the service itself failed. */
export class PortixServiceError extends Error {
  override name = "PortixServiceError";

  constructor(
    message: string,
    readonly reqId = 0,
    readonly sdkResCode = -1,
    readonly srvResCode = -1,
  ) {
    super(message);
  }

  /** The SDK's code or else the server's, never 0. */
  get code(): number {
    return this.sdkResCode || this.srvResCode || -1;
  }
}

/** One request for one function of one server, on its way through the service SDK. */
export interface PortixServiceRequest extends ValueMap {
  mBusinessContext: string;
  mServerName: string;
  mFunctionName: string;
  mProtoType: "protobuf";
  mRequestData: Uint8Array;
  mRouteArgs: Readonly<Record<string, string>>;
  mClientHeaders: Readonly<Record<string, string>>;
  accountId: string;
}

interface PortixServiceResponse {
  mResCode: number;
  mResponseData: Uint8Array;
}

/** A group of users. They all get what the servers push to it. */
export interface PortixServiceUserGroup {
  mGrpType: string;
  mGrpId: string;
}

/** A message that a server pushes: its bare name and its bytes. */
export interface PortixServicePushData {
  function: string;
  data: Uint8Array;
}

const service = methodChannel("portix_service");
let listener: ((push: PortixServicePushData) => void) | undefined;

/** Every failure becomes a `PortixServiceError`. */
async function call(method: string, args: ValueMap): Promise<ValueMap> {
  const answer = await service.invoke(method, args).catch((error: Error) => {
    throw new PortixServiceError(error.message);
  });
  if (!isValueMap(answer)) throw new PortixServiceError("Invalid data type from native platform");
  const { error, reqId, sdkResCode, srvResCode } = answer;
  if (error === undefined || error === null) return answer;
  throw new PortixServiceError(String(error), Number(reqId), Number(sdkResCode), Number(srvResCode));
}

function userGroups(groups: readonly PortixServiceUserGroup[]): ValueMap {
  return { mUserGrps: groups.map(({ mGrpType, mGrpId }) => ({ mGrpType: id(mGrpType), mGrpId: id(mGrpId) })) };
}

/** Sends requests to the servers and receives their pushes. */
export const PortixService = {
  async initService(facts: { appId: number; compAppid: string; version: string }): Promise<boolean> {
    // The account for the server selection is a secret of the service, so the app sends none.
    return (await service.invoke("initServiceWithParameters", { ...facts, region: "", accountId: "" })) === 1;
  },

  async request(request: PortixServiceRequest): Promise<PortixServiceResponse> {
    const { mResCode, mResponseData } = await call("sendRequestWithParameters", request);
    if (!(mResponseData instanceof Uint8Array)) throw new PortixServiceError("The answer holds no data");
    return { mResCode: Number(mResCode), mResponseData };
  },

  async subscribeBroadcast(groups: readonly PortixServiceUserGroup[]): Promise<void> {
    await call("subscribeBroadcastWithParameters", userGroups(groups));
  },

  async unsubscribeBroadcast(groups: readonly PortixServiceUserGroup[]): Promise<void> {
    await call("unsubscribeBroadcastWithParameters", userGroups(groups));
  },

  /** Only the last listener gets the pushes. */
  startReceivingBroadcasts(heard: (push: PortixServicePushData) => void): void {
    listener = heard;
    hearEvents({ events: "portix_service_event", tag: "PortixService" }, (name, push) => {
      if (name !== "portix_service_broad_pushdata") return;
      const { function: pushed, data } = asMap(push);
      listener?.({ function: asText(pushed), data: asBytes(data) });
    });
  },

  stopReceivingBroadcasts(): void {
    listener = undefined;
  },
};
