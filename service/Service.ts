import type { Connection } from "./connections/Connection";
import type { Ground } from "./Ground";
import type { Rooms } from "./rooms/Rooms";

/** What the answers to calls work on. */
export interface Service extends Ground {
  /** Changes with each start. */
  readonly epoch: string;
  readonly connections: ReadonlySet<Connection>;
  readonly rooms: Rooms;
}

/** Whose call is answered. */
export interface Caller {
  readonly service: Service;
  readonly connection: Connection;
}
