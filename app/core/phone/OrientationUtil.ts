import { showSystemBars } from "../../platform/device/display";
import { landscape, portrait } from "../../platform/frame/orientation";
import { KVEventBusUtils, OrientationEventBus } from "../events/KVEventBusUtils";

/** Turns the app. Landscape uses the full screen; portrait shows the phone's system bars. */
export const OrientationUtil = {
  setPortraitOrientation(): void {
    KVEventBusUtils.fire(new OrientationEventBus("portrait"));
    showSystemBars(true);
    portrait();
  },

  setLandscapeOrientation(): void {
    KVEventBusUtils.fire(new OrientationEventBus("landscape"));
    landscape();
  },
};
