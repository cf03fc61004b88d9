import { bridge } from "./wire/bridge";
import { flag, id, map, number, text } from "./wire/kinds";
import { asText, ignored } from "./wire/readers";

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
      reply: ignored,
      unawaited: true,
    },
    updateUid: { args: { uid: id }, reply: ignored, unawaited: true },
    reportTimesEvent: { args: { uid: id, eid: text, label: text, property: map }, reply: ignored, unawaited: true },
    /** `consumption` is the time used, in milliseconds; `ret` the result code. */
    reportMetrics: {
      args: { scode: number, uri: text, consumption: number, ret: text },
      reply: ignored,
      unawaited: true,
    },
    /** The device's own id, kept by the analytics. */
    getTDID: { method: "getDeviceID", reply: asText },
  },
);
