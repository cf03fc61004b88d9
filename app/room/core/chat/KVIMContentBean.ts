/** The receiver of a line that is for the whole room. */
export const everybody = "0";

/** One chat line. It never changes: names and portraits are those that the room's members have now. */
export interface KVIMContentBean {
  /** Its place in the meeting's chat, from 0. */
  readonly index: number;
  readonly senderUid: string;
  readonly receiverUid: string;
  readonly content: string;
  /** When it came here, in milliseconds since 1970. */
  readonly timestamp: number;
  /** The time that stands above the line; empty where it would say nothing new. */
  readonly tipTime: string;
}
