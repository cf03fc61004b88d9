import { connectivity } from "../../platform/device/connectivity";

export const NetUtil = {
  hasNetwork: () => connectivity.now() !== "none",

  /** Calls whenever the device is on another network than before, or on one again. The answer ends it. */
  listenNetworkStatus: (onNetwork: () => void) =>
    connectivity.onChange((now) => {
      if (now !== "none") onNetwork();
    }),
};
