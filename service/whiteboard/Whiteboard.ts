import type { MessageShape } from "@bufbuild/protobuf";
import type { NotifySchema } from "../../protocol/generated/whiteboard_pb";

/** The running session of a room's whiteboard. */
export interface Whiteboard {
  /** Its creation time in milliseconds: clients store their drawings under it. */
  readonly id: string;
  readonly creator: string;
  readonly pages: Map<bigint, string>;
  activePage: bigint;
  readonly loggedIn: Set<string>;
  /** Numbered from 1 without a gap. */
  readonly notifies: MessageShape<typeof NotifySchema>[];
}
