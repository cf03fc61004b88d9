import type { Answered } from "./calls/define";
import type { Caller } from "./calls/Service";
import { entering } from "./inMeeting/entering";
import { hosting } from "./inMeeting/hosting";
import { requests } from "./inMeeting/requests";
import { rights } from "./inMeeting/rights";
import { sharing } from "./inMeeting/sharing";
import { invitations } from "./meetings/invitations";
import { meetingLists } from "./meetings/meetingLists";
import { presetDoc } from "./meetings/presetDoc";
import { roomTemplates } from "./meetings/roomTemplates";
import { scheduling } from "./meetings/scheduling";
import { addressBook } from "./people/addressBook";
import { profiles } from "./people/profile";
import { uploadToken } from "./people/uploadTokens";
import { whiteboard } from "./whiteboard/whiteboardFunctions";

/** All server functions. */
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
