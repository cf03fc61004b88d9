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
