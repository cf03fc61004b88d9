import { bridge } from "./wire/bridge";
import { flag, id, map, number, text } from "./wire/kinds";
import { asText, noAnswer } from "./wire/readers";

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
      reply: noAnswer,
    },
    updateUid: { args: { uid: id }, reply: noAnswer },
    reportTimesEvent: { args: { uid: id, eid: text, label: text, property: map }, reply: noAnswer },
    /** `consumption` is the time used, in milliseconds; `ret` the result code. */
    reportMetrics: {
      args: { scode: number, uri: text, consumption: number, ret: text },
      reply: noAnswer,
    },
    /** The device's own id, kept by the analytics. */
    getTDID: { method: "getDeviceID", reply: asText },
  },
);
