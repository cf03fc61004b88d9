/**
 * What a browser and the service tell each other where pictures and sound go through a media server: the data of
 * "signal". `up` and `down` name one connection of the browser, until it makes a new one.
 */
export type ToMediaServer =
  /** An offer. One with a known name mends that connection. */
  | { up: string; sdp: string }
  /** The mended connection stands: whole pictures, please. */
  | { up: string; stands: true }
  /** Asks for an offer. */
  | { down: string }
  /** The answer to the last offer. */
  | { down: string; sdp: string }
  /** Whose pictures are to be seen, and in which size. All that the service says of places and of being seen follows. */
  | { wishes: string[]; size: PictureSize };

export type FromMediaServer =
  | { up: string; sdp: string }
  | { down: string; sdp: string }
  /** Whose voice or picture each place of the connection carries. */
  | { down: string; places: Record<string, string> }
  /** Whether anybody sees the own picture. */
  | { isSeen: boolean }
  /** The server has lost the connection: the browser makes a new one. */
  | { lost: "up" | "down" };

/** What the line of a viewer can take. */
export const PictureSize = { none: 0, small: 1, whole: 2 } as const;
export type PictureSize = (typeof PictureSize)[keyof typeof PictureSize];
