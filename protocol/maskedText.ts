/** Fields whose texts must not appear in a log: secrets, what people write, and how to reach them. */
const secret = /passw|pwd|token|ticket|credit|title|roomname|mobile|phone|email|^word$/i;

/** The text form of messages and records in every log. Secrets are masked, bytes are only counted. */
export function maskedText(value: unknown): string {
  return JSON.stringify(value, (key, item) => {
    if (key === "$typeName" || key === "$unknown") return undefined;
    if (item instanceof Uint8Array) return `<${item.length} bytes>`;
    if (typeof item === "bigint") return String(item);
    if (typeof item !== "string" || item === "") return item;
    return secret.test(key) ? "***" : maskedLink(item);
  });
}

/** Meeting links carry their password in a form that can be decoded. */
export function maskedLink(link: string): string {
  return link.replace(/([?&]pwd=)[^&#\s]+/gi, "$1***");
}
