import { EventBus } from "./EventBus";

/** The app's shared bus. */
export const KVEventBusUtils = new EventBus();

type KVOrientation = "portrait" | "landscape";

/** The app turns. */
export class OrientationEventBus {
  constructor(readonly orientation: KVOrientation) {}
}

/** Search boxes without the focus are to be emptied. */
export class KVSearchEventBus {}
