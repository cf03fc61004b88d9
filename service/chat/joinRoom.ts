import { joinCodes } from "../../protocol/joinCodes";
import { tryLater } from "../../protocol/tryLater";
import { isValueMap, type Value, type ValueMap } from "../../protocol/values";
import { nameOf, textOf } from "../calls/Method";
import type { Caller, Service } from "../calls/Service";
import { Refusal, type ResultCode } from "../ground/results";
import { entranceTo } from "../meetings/meetingAccess";
import { languageOf } from "../rooms/Connection";
import type { Seat } from "../rooms/Rooms";
import { takeSeat } from "../rooms/seats";

/** The chat room has its own codes for some refusals. */
const chatCodes: Partial<Record<ResultCode, number>> = { 3630013: joinCodes.locked, 3630015: joinCodes.full };

export class ChatRefusal extends Error {
  constructor(
    readonly code: number,
    message: string,
  ) {
    super(message);
  }
}

/** Lets a user into the chat room. This is also how he joins the meeting. */
export function joinRoom(caller: Caller, number: string, extra: Value | undefined): Seat {
  const { service, connection } = caller;
  const { identity, chatUid } = connection;
  if (!identity) throw new Refusal(3640002);
  // The app retries after this code.
  if (chatUid !== identity.uid) throw new ChatRefusal(joinCodes.chatNotOpen, "The chat is not open yet");

  const given: ValueMap = isValueMap(extra) ? extra : {};
  const entrance = entranceTo(caller, identity, number);
  if ("refused" in entrance) {
    const refusal = new Refusal(entrance.refused);
    throw new ChatRefusal(chatCodes[entrance.refused] ?? entrance.refused, refusal.message);
  }
  const { meeting, password } = entrance;
  if (password) checkPassword(service, textOf(given.JoinPasswd), password, `${connection.address} ${number}`);

  connection.language = languageOf(given.lcid);
  const room = service.rooms.openFor(meeting);
  const member = takeSeat(service.rooms, room, connection, identity, nameOf(given.DeviceType));
  return { room, member };
}

function checkPassword({ wrongTries }: Service, given: string, password: string, tried: string): void {
  // A missing password is no guess.
  if (given && !wrongTries.meeting.take(tried)) throw new ChatRefusal(tryLater, "Too many tries");
  if (given !== password) throw new ChatRefusal(joinCodes.wrongPassword, "Invalid password");
  wrongTries.meeting.giveBack(tried);
}
