/** How long things last, in seconds. Tests shorten them. */
export const defaultTimes = {
  /** Between two pings. A connection that leaves two unanswered is lost. */
  ping: 10,
  /**
   * After a lost connection, a member keeps his seat, share and streams for this time. After a sign-in on another device,
   * he keeps his seat.
   */
  seatAfterLoss: 30,
  /** The same if the whiteboard would close without him. */
  boardAfterLoss: 120,
  /** The same after a page was closed or reloaded; screen and streams end at once. For the whiteboard, `seatAfterLoss`. */
  seatAfterClose: 10,
  /** An empty room closes after this. */
  emptyRoom: 60,
  /** After a restart of the service, members may come back for this time, whatever the lock, limit and password. */
  returnAfterRestart: 60,
  /** When a member loses the right to share and does not stop, the service ends his share after this time. */
  shareWithoutRight: 3,
  /** Verification codes: how long they are valid, and how soon the user can request another one. */
  code: 300,
  nextCode: 50,
  /** One-time tickets for the media room and for the product's own pages. */
  ticket: 300,
  credit: 120,
  /** How long a page that binds a phone or an address may take. */
  binding: 600,
  guestToken: 86_400,
  /** A guest is told to renew his token this long before its end. */
  guestTokenWarning: 600,
};

export type Times = typeof defaultTimes;
