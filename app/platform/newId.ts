/** A name that nothing else bears. Browsers keep `crypto.randomUUID` from pages without a certificate. */
export function newId(): string {
  const bytes = crypto.getRandomValues(new Uint8Array(16));
  return Array.from(bytes, (byte) => byte.toString(16).padStart(2, "0")).join("");
}
