import { bridge } from "./wire/bridge";
import { flag, id, map, number, text } from "./wire/kinds";
import { asText, unawaited } from "./wire/readers";

/** Reports events and measurements. Callers do not wait for a report, and a failure is only logged. */
export const PortixTallyo = bridge(
  { channel: "portixtallyo" },
  {
    initTallyo: {
      args: {
        tallyoAppKey: text,
        appid: text,
        from: text,
        appVersion: text,
        aboardCode: number,
        isConnectedToTest: flag,
        testUrl: text,
        testServerIP: text,
      },
      reply: unawaited,
    },
    updateUid: { args: { uid: id }, reply: unawaited },
    reportTimesEvent: { args: { uid: id, eid: text, label: text, property: map }, reply: unawaited },
    /** `consumption` is the time used, in milliseconds; `ret` the result code. */
    reportMetrics: {
      args: { scode: number, uri: text, consumption: number, ret: text },
      reply: unawaited,
    },
    /** The device's own id, kept by the analytics. */
    getTDID: { method: "getDeviceID", reply: asText },
  },
);
