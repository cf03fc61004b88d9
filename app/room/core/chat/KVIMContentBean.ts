/** The receiver of a line for the whole room. */
export const everybody = "0";

/** One chat line. It never changes; names and portraits are read from the room's members when it is drawn. */
export interface KVIMContentBean {
  /** Its place in the meeting's chat, from 0. */
  readonly index: number;
  readonly senderUid: string;
  readonly receiverUid: string;
  readonly content: string;
  /** When it arrived here, in milliseconds since 1970. */
  readonly timestamp: number;
  /** The time shown above the line; empty if none is needed. */
  readonly tipTime: string;
}
