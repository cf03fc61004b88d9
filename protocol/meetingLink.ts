/** Meeting links carry the password hidden from a passing glance. The key is one of the installation. */
export function hidePassword(password: string, key: string): string {
  const mixed = mix(new TextEncoder().encode(password), key);
  return btoa(String.fromCharCode(...mixed));
}

/** Throws on what `hidePassword` never makes. */
export function readPassword(hidden: string, key: string): string {
  const standard = hidden.replaceAll("-", "+").replaceAll("_", "/");
  const bytes = Uint8Array.from(atob(standard), (letter) => letter.charCodeAt(0));
  return new TextDecoder("utf-8", { fatal: true }).decode(mix(bytes, key));
}

function mix(bytes: Uint8Array, key: string): Uint8Array<ArrayBuffer> {
  return Uint8Array.from(bytes, (byte, at) => byte ^ key.charCodeAt(at % key.length));
}
