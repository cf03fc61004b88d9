import { bridge } from "../wire/bridge";
import { flag, id, optional, text } from "../wire/kinds";
import { noAnswer } from "../wire/readers";

/** Tells the phone's crash reporter about the app and the device, and where the log is. */
export const PortixCrash = bridge(
  { channel: "portix_crash" },
  {
    initCrash: {
      method: "init",
      args: {
        appId: text,
        tdid: text,
        isDebug: flag,
        uid: id,
        logPath: text,
        version: optional(text),
        market: optional(text),
      },
      reply: noAnswer,
    },
  },
);
