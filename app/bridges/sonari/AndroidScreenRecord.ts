import { isAndroid } from "../../platform/device/platformKind";
import { bridge } from "../wire/bridge";
import { number, text } from "../wire/kinds";
import { asNumber } from "../wire/readers";

/** Shares the user's screen as a second stream in the media room. `onRecordScreen` reports the result. */
export const AndroidScreenRecord = bridge(
  { channel: "portixsonari" },
  {
    /** Lets the user choose what to show. Answers 0 if he did, or `cannotCapture`. A refusal causes no event. */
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
