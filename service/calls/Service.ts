import type { Ground } from "../ground/Ground";
import type { Codes } from "../proofs/Codes";
import type { Limit } from "../proofs/Limit";
import type { Tickets } from "../proofs/Tickets";
import type { Turns } from "../proofs/Turns";
import type { Connection } from "../rooms/Connection";
import type { Rooms } from "../rooms/Rooms";

/** What the answers to calls work on. */
export interface Service extends Ground {
  /** Changes with each start. */
  readonly epoch: string;
  readonly connections: ReadonlySet<Connection>;
  readonly rooms: Rooms;
  /** Whether a name or a chat line holds a word that the settings forbid. */
  readonly isForbidden: (text: string) => boolean;
  readonly codes: Codes;
  /** What one address may try in vain. */
  readonly wrongTries: {
    /** Passwords of one account, and of one meeting. */
    readonly account: Limit;
    readonly meeting: Limit;
    /** Passwords and codes of all accounts together: a script tries one at each. */
    readonly allAccounts: Limit;
    /** Numbers of meetings that do not exist. */
    readonly numbers: Limit;
  };
  /** In bytes, what a user may tell others in meetings. */
  readonly mayAdd: { readonly words: Limit; readonly strokes: Limit };
  /** A check takes a processor for a while, so each address gets one at a time: a script would leave none to the others. */
  readonly passwordChecks: Turns;
  readonly tickets: {
    /** For a uid: lets him into the media room, and his own product pages know him. */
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

/** Whose call is answered. */
export interface Caller {
  readonly service: Service;
  readonly connection: Connection;
  /** What a request says beside its message. With an order it is the key of the form. */
  readonly businessContext?: string;
}
