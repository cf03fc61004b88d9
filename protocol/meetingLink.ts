import { fromLinkBase64 } from "./base64";

/** Meeting links carry the password hidden from a passing glance. The key is one of the installation. */
export function hidePassword(password: string, key: string): string {
  const mixed = mix(new TextEncoder().encode(password), key);
  return btoa(String.fromCharCode(...mixed));
}

/** Throws on what `hidePassword` never makes. */
export function readPassword(hidden: string, key: string): string {
  return new TextDecoder("utf-8", { fatal: true }).decode(mix(fromLinkBase64(hidden), key));
}

function mix(bytes: Uint8Array, key: string): Uint8Array<ArrayBuffer> {
  return Uint8Array.from(bytes, (byte, at) => byte ^ key.charCodeAt(at % key.length));
}

/**
 * What a link says, by name. Chats and mails change links on their way, and names and titles stand in them as somebody
 * has typed them, so that a plus is a plus. Of repeated names the first one counts: it stands before these.
 */
export function readLink(query: string): URLSearchParams {
  return new URLSearchParams(withOwnSigns(query).replaceAll("+", "%2B"));
}

/** Where "&" became "%26", so did all signs like it. Other letters are decoded with the values. */
function withOwnSigns(query: string): string {
  if (!query.includes("%26")) return query;
  return query.replace(/%[2-7][0-9a-f]/gi, (sign) => String.fromCharCode(Number.parseInt(sign.slice(1), 16)));
}

/** The number of the meeting to which a link invites, without leading zeros. */
export function linkedMeeting(facts: URLSearchParams): string | undefined {
  return /^[\s+]*0*([1-9]\d{0,17})[\s+]*$/.exec(facts.get("meetingid") ?? "")?.[1];
}
