import { fromLinkBase64 } from "./base64";

/** Hides the password in a meeting link from a quick look; this is no encryption. Each installation has its own key. */
export function hidePassword(password: string, key: string): string {
  const mixed = mix(new TextEncoder().encode(password), key);
  return btoa(String.fromCharCode(...mixed));
}

/** Throws if the text does not come from `hidePassword`. */
export function readPassword(hidden: string, key: string): string {
  return new TextDecoder("utf-8", { fatal: true }).decode(mix(fromLinkBase64(hidden), key));
}

function mix(bytes: Uint8Array, key: string): Uint8Array<ArrayBuffer> {
  return Uint8Array.from(bytes, (byte, at) => byte ^ key.charCodeAt(at % key.length));
}

/**
 * The parameters of a link, even if a chat or mail app has encoded it again. Names and titles stand in it as typed, so
 * a plus is a plus. The first of repeated parameters counts: a later one may be part of a title.
 */
export function readLink(query: string): URLSearchParams {
  return new URLSearchParams(withOwnSigns(query).replaceAll("+", "%2B"));
}

/** If "&" became "%26", the other ASCII signs were encoded, too. Other characters are decoded with the values. */
function withOwnSigns(query: string): string {
  if (!query.includes("%26")) return query;
  return query.replace(/%[2-7][0-9a-f]/gi, (sign) => String.fromCharCode(Number.parseInt(sign.slice(1), 16)));
}

/** The number of the meeting to which a link invites, without leading zeros. */
export function linkedMeeting(facts: URLSearchParams): string | undefined {
  return /^[\s+]*0*([1-9]\d{0,17})[\s+]*$/.exec(facts.get("meetingid") ?? "")?.[1];
}
