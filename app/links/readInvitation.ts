import { buildFacts } from "../../protocol/build";
import { readPassword } from "../../protocol/meetingLink";
import { KVLogger } from "../core/log/KVLogger";
import { readMeetingId } from "../meetings/join/JoinPageState";

/** What a link says of the meeting to which it invites, and of who has shared it. */
export interface Invitation {
  /** Undefined for a link that names no meeting, as the download page's. */
  meetingId: string | undefined;
  password: string;
  shareId: string;
  disableMic: boolean;
  disableCamera: boolean;
}

const mostDigits = 18;

/**
 * Chats and mails change links on their way, and names and titles stand in them as somebody has typed them. So of
 * repeated names the first one counts, which stands before these.
 */
export function readInvitation(link: string): Invitation {
  const [, text = ""] = /\?([^#]*)/.exec(link) ?? [];
  const query = new URLSearchParams(withOwnSigns(text));
  const meetingId = readMeetingId(query.get("meetingid")?.trim() ?? "");
  return {
    meetingId: meetingId && meetingId.length <= mostDigits ? meetingId : undefined,
    password: passwordIn(query.get("pwd") ?? ""),
    shareId: query.get("shareid") ?? "",
    disableMic: query.get("disablemic") === "1",
    disableCamera: query.get("disablecamera") === "1",
  };
}

/** Where "&" became "%26", so did all signs like it. Other letters are decoded with the values. */
function withOwnSigns(query: string): string {
  if (!query.includes("%26")) return query;
  return query.replace(/%[2-7][0-9a-f]/gi, (sign) => String.fromCharCode(Number.parseInt(sign.slice(1), 16)));
}

function passwordIn(hidden: string): string {
  // A plus reads as a blank.
  const text = hidden.replaceAll(" ", "+");
  try {
    return readPassword(text, buildFacts.linkKey);
  } catch (error) {
    KVLogger.logError(`The password of a link cannot be read: ${(error as Error).name}`, "MeetingRoom");
    return text;
  }
}
