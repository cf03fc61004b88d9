import type { IncomingMessage, Server } from "node:http";
import type { Socket } from "node:net";
import { networkOf } from "../proofs/callerAddress";
import { mostSilent } from "../proofs/mostSilent";

/** Of one address. Browsers ask for something as soon as they are connected, so a school has only a few. */
const mostAtOnce = 100;

/** Lets nobody take all places with connections on which he asks for nothing. */
export function limitSilent(server: Server): void {
  const silent = new Map<string, { socket: Socket; address: string; heard: number }>();
  server.on("connection", (socket: Socket) => {
    // Not by a listener on each: it would stay in memory for as long as a page is open.
    for (const [place, { socket }] of silent) if (socket.destroyed) silent.delete(place);
    const address = networkOf(socket.remoteAddress ?? "");
    const others = [...silent.values()].filter((other) => other.address === address);
    if (others.length >= mostAtOnce) mostSilent(others)?.socket.destroy();
    silent.set(placeOf(socket), { socket, address, heard: performance.now() });
  });
  const hear = ({ socket }: IncomingMessage) => silent.delete(placeOf(socket));
  server.on("request", hear);
  // A server that takes no WebSockets answers their requests as any other, unless somebody listens for them.
  if (server.listenerCount("upgrade") > 0) server.on("upgrade", hear);
}

/** The same for a socket and for the encrypted one over it. */
function placeOf({ remoteAddress, remotePort }: Socket): string {
  return `${remoteAddress} ${remotePort}`;
}
