import { isAndroid } from "../../platform/device/platformKind";
import { bridge } from "../wire/bridge";
import { number, text } from "../wire/kinds";
import { asNumber } from "../wire/readers";

/** Sharing the own screen. It is a second stream in the media room; `onRecordScreen` tells how it went. */
export const AndroidScreenRecord = bridge(
  { channel: "portixsonari" },
  {
    /** Has the user choose what to show. 0 if he has; whoever refuses hears no more of it. */
    chooseScreen: { reply: asNumber, only: isAndroid, elsewhere: -1 },
    /** Sends what was chosen. */
    startScreenRecord: {
      method: "recordScreen",
      args: { token: text, roomId: text, uid: text, sceneId: number, isStop: () => false },
      reply: asNumber,
      only: isAndroid,
      elsewhere: -1,
    },
    stopScreenRecord: {
      method: "recordScreen",
      args: { isStop: () => true },
      reply: asNumber,
      only: isAndroid,
      elsewhere: -1,
    },
  },
);
