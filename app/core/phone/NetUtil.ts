import { ChannelState, type ChannelStateObserver } from "../../bridges/chatto/observers";
import { PortixChatto } from "../../bridges/chatto/PortixChatto";
import { connectivity } from "../../platform/device/connectivity";

export const NetUtil = {
  hasNetwork: () => connectivity.now() !== "none",

  /**
   * Calls back when the device changes its network or is online again, and when the connection to the service is back.
   * Returns a function that stops this.
   */
  listenNetworkStatus(onNetwork: () => void): () => void {
    const stop = connectivity.onChange((now) => {
      if (now !== "none") onNetwork();
    });
    // The first connection after a sign-in comes from another state and is ignored: nothing was missed before it.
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
