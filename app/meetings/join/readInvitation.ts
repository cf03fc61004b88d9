import { buildFacts } from "../../../protocol/build";
import { linkedMeeting, readLink, readPassword } from "../../../protocol/meetingLink";
import { KVLogger } from "../../core/log/KVLogger";

/** What a link says of the meeting to which it invites, and of who has shared it. */
export interface Invitation {
  /** Undefined for a link that names no meeting, as the download page's. */
  meetingId: string | undefined;
  password: string;
  shareId: string;
  disableMic: boolean;
  disableCamera: boolean;
}

export function readInvitation(link: string): Invitation {
  const [, text = ""] = /\?([^#]*)/.exec(link) ?? [];
  const facts = readLink(text);
  return {
    meetingId: linkedMeeting(facts),
    password: passwordIn(facts.get("pwd") ?? ""),
    shareId: facts.get("shareid") ?? "",
    disableMic: facts.get("disablemic") === "1",
    disableCamera: facts.get("disablecamera") === "1",
  };
}

/**
 * The meeting that a copied text names, be it an invitation or a number alone. The password stands in the invitation's
 * link.
 */
export function readCopied(text: string): { meetingId: string; password: string } | undefined {
  const link = text.split(/\s/).find((word) => word.includes("meetingid")) ?? "";
  const { meetingId = extractMeetingId(text.replaceAll(" ", "")), password } = readInvitation(link);
  return meetingId === undefined ? undefined : { meetingId, password };
}

export const extractMeetingId = (text: string): string | undefined => /\d{9}/.exec(text)?.[0];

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
