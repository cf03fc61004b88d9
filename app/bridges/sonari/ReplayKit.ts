import { methodChannel } from "../../platform/channels/channels";
import { isIOS } from "../../platform/device/platformKind";
import { Portixlogger } from "../Portixlogger";
import { bridge } from "../wire/bridge";
import { text } from "../wire/kinds";
import { asNumber } from "../wire/readers";

const channel = "portixsonari";
const tag = "PortixReplayKitVund";

/** The iPhone's way to share the screen: the user starts it with the system's own button, `ReplayPickerView`. */
export const ReplayKit = {
  ...bridge(
    { channel, tag },
    {
      /** Hands a value to the broadcast extension. It may be a token, so only its key is logged. */
      setUploadConfig: {
        args: { groupId: text, key: text, value: text },
        reply: asNumber,
        log: "setUploadConfig groupId: {groupId}, key: {key}",
        only: isIOS,
        elsewhere: -1,
      },
    },
  ),

  /** Sets what a press of the button does. Replaces the earlier callback. */
  onPressed(heard: () => void): void {
    methodChannel(channel).onCall((method) => {
      Portixlogger.debug(tag, `methodCallHandler call.method ${method}`);
      if (method === "onPressed") heard();
    });
  },
};
