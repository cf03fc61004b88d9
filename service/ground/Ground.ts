import type { Store } from "../store/Store";
import type { Log } from "./log";
import type { Settings } from "./settings";
import type { Timers } from "./Timers";

/** What every part of the service needs. */
export interface Ground {
  readonly settings: Settings;
  readonly store: Store;
  readonly log: Log;
  readonly timers: Timers;
}
