/**
 * The data of "signal" between a browser and the service when sound and pictures go through a media server. `up` and
 * `down` are the names of the browser's connections; each new connection gets a new name.
 */
export type ToMediaServer =
  /** An offer. With a known name it renegotiates that connection. */
  | { up: string; sdp: string }
  /** The renegotiated connection is up: asks for key frames. */
  | { up: string }
  /** Asks for an offer, unless the browser has already asked for it as it joined. */
  | { down: string }
  /** The answer to the last offer. */
  | { down: string; sdp: string }
  /** Whose pictures the user sees, and in which size. The service answers with `isSeen` and `places`. */
  | { wishes: string[]; size: PictureSize };

export type FromMediaServer =
  | { up: string; sdp: string }
  | { down: string; sdp: string }
  /** Whose voice or picture each place of the connection carries. */
  | { down: string; places: Record<string, string> }
  /** Whether another member sees this user's picture. */
  | { isSeen: boolean }
  /** The server has lost the connection: the browser makes a new one. */
  | { lost: "up" | "down" };

/** The picture size that a viewer's connection can carry. */
export const PictureSize = { none: 0, small: 1, whole: 2 } as const;
export type PictureSize = (typeof PictureSize)[keyof typeof PictureSize];
