import { ChannelState, type ChannelStateObserver } from "../../bridges/chatto/observers";
import { PortixChatto } from "../../bridges/chatto/PortixChatto";
import { connectivity } from "../../platform/device/connectivity";

export const NetUtil = {
  hasNetwork: () => connectivity.now() !== "none",

  /**
   * Calls whenever the device is on another network than before or on one again, and whenever the service can be reached
   * again. The answer ends it.
   */
  listenNetworkStatus(onNetwork: () => void): () => void {
    const stop = connectivity.onChange((now) => {
      if (now !== "none") onNetwork();
    });
    // The first connection after a sign-in comes from elsewhere: nothing was missed before it.
    const observer: ChannelStateObserver = {
      onUpdateChannelState(from, to) {
        if (from === ChannelState.Connecting && to === ChannelState.Connected) onNetwork();
      },
    };
    PortixChatto.addChannelStateObserver(observer);
    return () => {
      stop();
      PortixChatto.removeChannelStateObserver(observer);
    };
  },
};
