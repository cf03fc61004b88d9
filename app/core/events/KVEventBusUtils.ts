import { EventBus } from "./EventBus";

/** The app's shared bus. */
export const KVEventBusUtils = new EventBus();

type KVOrientation = "portrait" | "landscape";

/** The app changes its orientation. */
export class OrientationEventBus {
  constructor(readonly orientation: KVOrientation) {}
}

/** Tells search boxes without the focus to clear their text. */
export class KVSearchEventBus {}
