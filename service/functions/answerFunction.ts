import { entering } from "../inMeeting/entering";
import { hosting } from "../inMeeting/hosting";
import { requests } from "../inMeeting/requests";
import { rights } from "../inMeeting/rights";
import { sharing } from "../inMeeting/sharing";
import type { Caller } from "../Service";
import { addressBook } from "./addressBook";
import type { Answered } from "./define";
import { invitations } from "./invitations";
import { meetingLists } from "./meetingLists";
import { presetDoc } from "./presetDoc";
import { profiles } from "./profile";
import { roomTemplates } from "./roomTemplates";
import { scheduling } from "./scheduling";
import { uploadToken } from "./uploadTokens";
import { whiteboard } from "./whiteboard";

/** Each matter brings the functions that it answers. */
const answered: Answered[] = [
  presetDoc,
  ...entering,
  ...hosting,
  ...rights,
  ...requests,
  sharing,
  ...scheduling,
  ...meetingLists,
  ...invitations,
  ...roomTemplates,
  ...addressBook,
  ...profiles,
  uploadToken,
  ...whiteboard,
];

const byName: ReadonlyMap<string, Answered> = new Map(answered.map((called) => [called.name, called]));

/** The answer's bytes, or nothing for a function that does not exist. */
export function answerFunction(name: string, request: Uint8Array, caller: Caller): Uint8Array | undefined {
  return byName.get(name)?.answer(request, caller);
}
