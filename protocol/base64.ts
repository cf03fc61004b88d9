export function toBase64(bytes: Uint8Array): string {
  let binary = "";
  // In slices, since a call can only have a limited number of arguments.
  for (let at = 0; at < bytes.length; at += 8192) binary += String.fromCharCode(...bytes.subarray(at, at + 8192));
  return btoa(binary);
}

export function fromBase64(text: string): Uint8Array {
  const binary = atob(text);
  const bytes = new Uint8Array(binary.length);
  // Runs for every answer of the service: `Uint8Array.from` is many times slower.
  for (let at = 0; at < bytes.length; at += 1) bytes[at] = binary.charCodeAt(at);
  return bytes;
}

/** Base64 for links, with "-" and "_" in place of "+" and "/". */
export function toLinkBase64(bytes: Uint8Array): string {
  return toBase64(bytes).replaceAll("+", "-").replaceAll("/", "_");
}

/** Reads Base64 from links, and standard Base64, too. */
export function fromLinkBase64(text: string): Uint8Array {
  return fromBase64(text.replaceAll("-", "+").replaceAll("_", "/"));
}
