import type { FromMediaServer } from "../../../protocol/mediaServer";
import type { JanusHandle } from "./JanusLink";

/** The numbers of voice and picture in each connection up, and so of what others get from it. */
export const mids = { audio: "0", video: "1" } as const;

/** What the connections need of the room around them. */
export interface ConnectionRoom {
  readonly name: string;
  /** Sends nothing, and stands in each place that nobody needs. */
  readonly nobody: string;
  /** A new connection of a browser, once the room stands. */
  attach(onUp?: () => void): Promise<JanusHandle>;
  /** What a stream may send now. */
  allowed(uid: string): Record<keyof typeof mids, boolean>;
  /** Whose voices and pictures a member is to get now. */
  wantedBy(uid: string): Record<keyof typeof mids, ReadonlySet<string>>;
  /** His line does not take whole pictures. */
  needsSmall(uid: string): boolean;
  /** Something has changed for the others. */
  follow(): void;
  tell(uid: string, data: FromMediaServer): void;
  /** The browser makes a new connection. */
  lose(way: "up" | "down", uid: string, error: unknown): void;
}
