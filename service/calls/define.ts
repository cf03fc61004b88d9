import {
  create,
  type DescMessage,
  fromBinary,
  type Message,
  type MessageInitShape,
  type MessageShape,
  toBinary,
} from "@bufbuild/protobuf";
import type { ServerFunction } from "../../protocol/catalogue";
import { realUid } from "../../protocol/uids";
import { Refusal } from "../ground/results";
import type { Identity } from "../rooms/Connection";
import type { Member, Room } from "../rooms/Room";
import { counted } from "./counted";
import type { Caller } from "./Service";

export interface SignedIn extends Caller {
  identity: Identity;
  uid: string;
}

interface Seated extends SignedIn {
  room: Room;
  member: Member;
}

/** A server function with what answers it. */
export interface Answered {
  name: string;
  answer(request: Uint8Array, caller: Caller): Uint8Array;
}

/** What every request may name: who calls, and in which meeting. */
interface Common {
  uid?: string;
  meetingid?: string;
  roomId?: string;
}

/** A compile error for a request whose ids are numbers: they need `[jstype = JS_STRING]`. */
type WithTextIds<Request extends DescMessage> =
  MessageShape<Request> extends Message & Common ? unknown : "ids need [jstype = JS_STRING]";

type Defined<Who extends Caller> = <Request extends DescMessage, Response extends DescMessage>(
  called: ServerFunction<Request, Response> & WithTextIds<Request>,
  answer: (request: MessageShape<Request>, caller: Who) => MessageInitShape<Response>,
) => Answered;

/** The app may call these without a uid. */
const mayComeWithoutUid = new Set(["vmtgMtgmgrGetPresetDoc", "vmtgGrpmgrCheckSensitiveWord", "vmtgCreateBlobixToken"]);

/**
 * Makes the function that defines server functions for one kind of caller. `answer` throws a `Refusal` to refuse. What
 * it returns is sent with code 0.
 */
function definedFor<Who extends Caller>(
  admit: (caller: Caller, request: Common, called: ServerFunction) => Who,
): Defined<Who> {
  return (called, answer) => ({
    name: called.name,
    answer(bytes, caller) {
      const { request, response } = called;
      const log = (line: string) => caller.service.log(line, caller.connection.address);
      const reply = (rescode: number, rest: object) => {
        const fields: object = { rescode, ...rest };
        const written = toBinary(response, create(response, fields as MessageInitShape<typeof response>));
        log(`${called.name}: ${rescode}, ${written.length} bytes`);
        return written;
      };
      try {
        const message = read(request, bytes);
        checkUid(message as Common, caller, called);
        const kind = called.server === "kestova_whiteboard" ? "strokes" : "words";
        const fields = counted(caller, kind, () => answer(message, admit(caller, message as Common, called)));
        return reply(0, fields);
      } catch (error) {
        const refusal = error instanceof Refusal ? error : new Refusal(3600099);
        if (refusal !== error) log(`${called.name} failed: ${(error as Error).stack}`);
        const { rescode, message, fields } = refusal;
        const text = "errMsg" in response.field ? { errMsg: message } : { description: message };
        return reply(rescode, { ...text, ...fields });
      }
    },
  });
}

function read<Request extends DescMessage>(request: Request, bytes: Uint8Array): MessageShape<Request> {
  try {
    return fromBinary(request, bytes);
  } catch {
    throw new Refusal(3600001);
  }
}

/** The connection says who calls; a message that names another user is refused. */
function checkUid(message: Common, { connection }: Caller, { name, request }: ServerFunction): void {
  if (!("uid" in request.field) || (message.uid === "0" && mayComeWithoutUid.has(name))) return;
  if (!connection.identity && !mayComeWithoutUid.has(name)) throw new Refusal(3640002);
  if (message.uid !== connection.identity?.uid) throw new Refusal(3630002);
}

function signedIn(caller: Caller): SignedIn {
  const { identity } = caller.connection;
  if (!identity) throw new Refusal(3640002);
  return { ...caller, identity, uid: identity.uid };
}

function seated(caller: Caller, { meetingid, roomId }: Common, { server }: ServerFunction): Seated {
  const known = signedIn(caller);
  const seat = known.service.rooms.seatOf(known.connection);
  if (!seat || seat.room.number !== (meetingid ?? roomId)) {
    throw new Refusal(server === "kestova_whiteboard" ? 3660001 : 3630002);
  }
  return { ...known, ...seat };
}

export const forAnyone = definedFor((caller) => caller);

export const forSignedIn = definedFor(signedIn);

/** Not for guests. */
export const forAccounts = definedFor((caller) => {
  const known = signedIn(caller);
  if (known.identity.guest) throw new Refusal(3630002);
  return known;
});

/** For members of the meeting that the request names. */
export const forMembers = definedFor(seated);

export const forHost = definedFor((caller, request, called) => {
  const known = seated(caller, request, called);
  if (known.room.host !== known.member) throw new Refusal(3630002);
  return known;
});

/** The member whom a request names, by his own uid or that of his screen. */
export function memberOf(room: Room, uid: string): Member {
  const member = room.members.get(realUid(uid));
  if (!member) throw new Refusal(3630003);
  return member;
}

/** In characters. Some texts are sent to many users. */
const longestText = 2048;

export function checkLength(...texts: string[]): void {
  if (texts.some(({ length }) => length > longestText)) throw new Refusal(3600001);
}
