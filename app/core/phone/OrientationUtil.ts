import { showSystemBars } from "../../platform/device/display";
import { landscape, portrait } from "../../platform/frame/orientation";
import { KVEventBusUtils, OrientationEventBus } from "../events/KVEventBusUtils";

/** Turns the app. Landscape takes the whole screen; upright the phone's own bars stand around the app. */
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
