import type { Ground } from "../ground/Ground";
import type { Codes } from "../proofs/Codes";
import type { Limit } from "../proofs/Limit";
import type { Tickets } from "../proofs/Tickets";
import type { Turns } from "../proofs/Turns";
import type { Connection } from "../rooms/Connection";
import type { Rooms } from "../rooms/Rooms";

/** What the methods and server functions work with. */
export interface Service extends Ground {
  /** Changes with each start. */
  readonly epoch: string;
  readonly connections: ReadonlySet<Connection>;
  readonly rooms: Rooms;
  /** Whether a name or a chat line holds a word that the settings forbid. */
  readonly isForbidden: (text: string) => boolean;
  readonly codes: Codes;
  /** Limits for the wrong tries of one address. */
  readonly wrongTries: {
    /** Passwords of one account, and of one meeting. */
    readonly account: Limit;
    readonly meeting: Limit;
    /** Passwords and codes of all accounts together, since a script may try one password at each account. */
    readonly allAccounts: Limit;
    /** Numbers of meetings that do not exist. */
    readonly numbers: Limit;
  };
  /** In bytes: how much a user may send to others in meetings. */
  readonly mayAdd: { readonly words: Limit; readonly strokes: Limit; readonly streams: Limit };
  /** How many one-time tickets a user may get: a script could fill the memory with them. */
  readonly mayGetTickets: Limit;
  /** How many meetings a user may plan, also if he cancels them again. */
  readonly mayPlan: Limit;
  /**
   * How often others can make the pages of one user load their lists again, and those of all users: each time costs the
   * service two requests. The users in `waiting` are told later.
   */
  readonly mayRefresh: { readonly user: Limit; readonly all: Limit; readonly waiting: Set<string> };
  /** One password check at a time for each address: checks are slow, and a script could block everybody else. */
  readonly passwordChecks: Turns;
  readonly tickets: {
    /** For a uid: lets the user into the media room, and signs him in on the product's own pages. */
    readonly login: Tickets<string>;
    /** For a social account that has no phone yet. */
    readonly social: Tickets<string>;
    /** For the uid that has just been bound: the app signs in with it. */
    readonly credit: Tickets<string>;
    /** For a bind page: whom the phone number or the address will belong to. */
    readonly binding: Tickets<Binding>;
    /** For one picture under one name. */
    readonly upload: Tickets<{ uid: string; bucket: string; name: string }>;
  };
}

/** An account gets what it does not have yet. A social account gets a phone, and with it an account. */
export type Binding = { uid: string; kind: "mobile" | "email" } | { social: string; kind: "mobile" };

/** Who makes a call. */
export interface Caller {
  readonly service: Service;
  readonly connection: Connection;
  /** A text that a request carries beside its message. For a new meeting it is the key of the form. */
  readonly businessContext?: string;
}
