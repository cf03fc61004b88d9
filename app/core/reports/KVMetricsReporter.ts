import { PortixTallyo } from "../../bridges/PortixTallyo";

const scode = 50320;

function report(uri: string, ret: string | number, consumption = 0): void {
  PortixTallyo.reportMetrics({ scode, uri, consumption, ret: String(ret) });
}

/** Metrics of the service's quality. Codes are the service's result codes; 0 is a success. */
export const KVMetricsReporter = {
  /** The start in milliseconds since the epoch. */
  reportBizServiceWithStartTime: (start: number, server: string, name: string, code: number) =>
    report(`biz/${server}/${name}`, code, Date.now() - start),

  reportSonariJoinRoom: (success: boolean) => report("sonari/joinroom", success ? 0 : 1),
  reportSonariConnectLost: () => report("sonari/connectlost", 1),
  /** Takes the results of both kinds of authentication. A missing result counts as a success. */
  reportSonariError: (result = 0) => report("sonari/error", result),
  reportChattoJoinRoom: (code: number) => report("chatto/joinroom", code),
  reportChattoLeave: () => report("chatto/selfleave", 1),
  reportLoginResult: (code: number) => report("login/result", code),
  reportRegisterResult: (code: number) => report("register/result", code),
  reportShareScreenResult: (code: number) => report("sharescreen/result", code),
  reportShareWhiteboardResult: (code: number) => report("sharewhiteboard/result", code),
};
