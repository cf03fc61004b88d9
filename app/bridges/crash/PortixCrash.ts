import { bridge } from "../wire/bridge";
import { flag, id, optional, text } from "../wire/kinds";
import { unawaited } from "../wire/readers";

/** Lets the phone's own crash reporter know the app, the device and where the log lies. */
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
      reply: unawaited,
    },
  },
);
