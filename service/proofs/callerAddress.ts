import type { IncomingMessage } from "node:http";
import type { Settings } from "../ground/settings";

/** The network of a caller. Limits count by it, since a script can use any device id and any number of connections. */
export function callerAddress({ socket, headers }: IncomingMessage, { listen }: Pick<Settings, "listen">): string {
  // The proxy writes the last entry. The caller may have written the others.
  const forwarded =
    listen &&
    String(headers["x-forwarded-for"] ?? "")
      .split(",")
      .at(-1)
      ?.trim();
  return networkOf(forwarded || (socket.remoteAddress ?? ""));
}

/** Only the first 48 bits of an IPv6 address count: an office, or anybody with a tunnel, has all that begin with them. */
export function networkOf(address: string): string {
  const [, plain] = /^::ffff:([\d.]+)$/i.exec(address) ?? [];
  if (plain || !address.includes(":")) return plain ?? address;
  const [head = [], tail = []] = address.split("::").map((part) => part.split(":").filter(Boolean));
  const zeros = Array.from({ length: 8 - head.length - tail.length }, () => "0");
  return [...head, ...zeros, ...tail].slice(0, 3).join(":");
}
