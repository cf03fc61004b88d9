import type { MessageInitShape } from "@bufbuild/protobuf";
import type { ServerFunction } from "../../protocol/catalogue";
import type { HeaderSchema } from "../../protocol/generated/global_pb";
import { PortixService, PortixServiceError, type PortixServiceRequest } from "../bridges/PortixService";
import { KVConfig } from "../core/KVConfig";
import { meetingRoomManager } from "../core/KVMeetingRoomManager";
import { KVLogger } from "../core/log/KVLogger";
import { KVDeviceInfo } from "../core/phone/KVDeviceInfo";
import { KVMetricsReporter } from "../core/reports/KVMetricsReporter";
import { signedIn } from "../core/signedIn";
import { packageFacts } from "../platform/device/packageFacts";

/** The fields that never change until a reload. */
let fixed: { appType: number; appid: string; appVer: string } | undefined;

/** The header inside each request message. */
export function getDefaultHeader(): MessageInitShape<typeof HeaderSchema> {
  fixed ??= { appType: KVConfig.getAppType(), appid: KVConfig.getAppID(), appVer: packageFacts.version };
  const { deviceName } = KVDeviceInfo;
  return { ...fixed, lcid: KVConfig.serviceLanguage(), ...(deviceName && { deviceType: deviceName }) };
}

/** The headers outside the message. Their `appType` is 3 on every platform. */
function clientHeaders(): Record<string, string> {
  return {
    appType: "3",
    appid: KVConfig.getAppID(),
    lcid: KVConfig.serviceLanguage(),
    MeetingId: meetingRoomManager.meetingId ?? "0",
    UidAreaCode: String(signedIn.areaCode),
    ComId: signedIn.companyId,
  };
}

export const BasePbRequest = {
  /** Sends an encoded message and returns the encoded answer, whatever its result code is. */
  async request({ server, name }: ServerFunction, bytes: Uint8Array, businessContext = ""): Promise<Uint8Array> {
    const request: PortixServiceRequest = {
      mBusinessContext: businessContext,
      mServerName: server,
      mFunctionName: name,
      mProtoType: "protobuf",
      mRequestData: bytes,
      mRouteArgs: {},
      mClientHeaders: clientHeaders(),
      accountId: "",
    };
    const withoutContent = { ...request, mRequestData: `<${bytes.length} bytes>` };
    KVLogger.logInfo(`req-->${JSON.stringify(withoutContent)}`, "BasePbRequest");
    const start = Date.now();
    try {
      const { mResCode, mResponseData } = await PortixService.request(request);
      KVMetricsReporter.reportBizServiceWithStartTime(start, server, name, mResCode);
      return mResponseData;
    } catch (error) {
      if (error instanceof PortixServiceError) {
        const { reqId, sdkResCode, srvResCode, message } = error;
        KVLogger.logInfo(
          `${name} failed -- reqId : ${reqId},resCode : ${sdkResCode},serviceCode : ${srvResCode},errorDesc : ${message}`,
        );
        KVMetricsReporter.reportBizServiceWithStartTime(start, server, name, srvResCode);
      }
      throw error;
    }
  },
};
