/** How long things last, in seconds. Tests shorten them. */
export const defaultTimes = {
  /** Between two pings. A connection that leaves two unanswered is lost. */
  ping: 10,
  /** How long the seat of a lost connection waits for its owner, with his share and streams. */
  seatAfterLoss: 30,
  /** The same for whoever has opened the whiteboard: it would close for everybody with all that is on it. */
  boardAfterLoss: 120,
  /** The same after a page was closed or reloaded; share and streams end at once. */
  seatAfterClose: 10,
  /** An empty room closes after this. */
  emptyRoom: 60,
  /** After a restart, who was inside may come back past lock, limit and password. */
  returnAfterRestart: 60,
  /** Who loses the right to share is stopped after this, if he does not stop by himself. */
  shareWithoutRight: 3,
  /** Verification codes: how long they hold, and how soon another may be asked for. */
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
