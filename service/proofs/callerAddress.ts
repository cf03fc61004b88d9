import type { IncomingMessage } from "node:http";
import type { Settings } from "../ground/settings";

/** Where a call comes from. Limits go by it: a script takes any device id and opens any number of connections. */
export function callerAddress({ socket, headers }: IncomingMessage, { listen }: Settings): string {
  // What stands before the last entry is the caller's own word.
  const forwarded =
    listen &&
    String(headers["x-forwarded-for"] ?? "")
      .split(",")
      .at(-1)
      ?.trim();
  return networkOf(forwarded || (socket.remoteAddress ?? ""));
}

/** One household or office has all addresses of IPv6 that begin with the same half. */
export function networkOf(address: string): string {
  const [, plain] = /^::ffff:([\d.]+)$/i.exec(address) ?? [];
  if (plain || !address.includes(":")) return plain ?? address;
  const [head = [], tail = []] = address.split("::").map((part) => part.split(":").filter(Boolean));
  const zeros = Array.from({ length: 8 - head.length - tail.length }, () => "0");
  return [...head, ...zeros, ...tail].slice(0, 4).join(":");
}
