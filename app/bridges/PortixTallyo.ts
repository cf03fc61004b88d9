import { bridge } from "./wire/bridge";
import { flag, id, map, number, text } from "./wire/kinds";
import { asText, unawaited } from "./wire/readers";

/** Counts events and takes measurements. Nobody waits for a report, and a failed one disturbs nobody. */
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
