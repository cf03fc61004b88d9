import { buildFacts } from "../../../protocol/build";
import { linkedMeeting, readLink, readPassword } from "../../../protocol/meetingLink";
import { KVLogger } from "../../core/log/KVLogger";

/** The contents of an invitation link. */
export interface Invitation {
  /** Undefined for a link without a meeting, such as the download page's. */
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
 * Reads the meeting's number from a copied invitation or a bare number. The password comes from the invitation's link.
 */
export function readCopied(text: string): { meetingId: string; password: string } | undefined {
  const link = text.split(/\s/).find((word) => word.includes("meetingid")) ?? "";
  const { meetingId = extractMeetingId(text.replaceAll(" ", "")), password } = readInvitation(link);
  return meetingId === undefined ? undefined : { meetingId, password };
}

export const extractMeetingId = (text: string): string | undefined => /\d{9}/.exec(text)?.[0];

function passwordIn(hidden: string): string {
  // Query parsing turns "+" into a space.
  const text = hidden.replaceAll(" ", "+");
  try {
    return readPassword(text, buildFacts.linkKey);
  } catch (error) {
    KVLogger.logError(`The password of a link cannot be read: ${(error as Error).name}`, "MeetingRoom");
    return text;
  }
}
