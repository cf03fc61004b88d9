import type { FromMediaServer } from "../../../protocol/mediaServer";
import type { JanusHandle } from "./JanusLink";

/** The ids of sound and picture in each connection up. Others subscribe to them by these ids. */
export const mids = { audio: "0", video: "1" } as const;

/** What the connections need from their room. */
export interface ConnectionRoom {
  readonly name: string;
  /** The id of a dummy member who sends nothing. He fills all unused places. */
  readonly nobody: string;
  /** Makes a new connection for a browser, as soon as the room is open. */
  attach(onUp: (isUp: boolean) => void): Promise<JanusHandle>;
  /** What a stream may send now. */
  allowed(uid: string): Record<keyof typeof mids, boolean>;
  /** Whose sound and pictures a member should get now. */
  wantedBy(uid: string): Record<keyof typeof mids, ReadonlySet<string>>;
  /** Whether the member's connection is too slow for large pictures. */
  needsSmall(uid: string): boolean;
  /** Call this when something has changed for the others. */
  follow(): void;
  tell(uid: string, data: FromMediaServer): void;
  /** Drops a failed connection. The browser then makes a new one. */
  lose(way: "up" | "down", uid: string, error?: unknown): void;
}
