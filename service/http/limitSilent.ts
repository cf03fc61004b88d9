import type { IncomingMessage, Server } from "node:http";
import type { Socket } from "node:net";
import { networkOf } from "../proofs/callerAddress";
import { mostSilent } from "../proofs/mostSilent";

/**
 * For one address. Browsers send a request as soon as they connect. But a class that opens the app together has six
 * connections for each pupil, and a busy service accepts them all before it reads the first request.
 */
const mostAtOnce = 300;

/** Limits the connections without a request, so that nobody can use up all connections with them. */
export function limitSilent(server: Server): void {
  const silent = new Map<string, { socket: Socket; address: string; heard: number }>();
  server.on("connection", (socket: Socket) => {
    // No listener for each socket: it would stay in memory for as long as a page is open.
    for (const [place, { socket }] of silent) if (socket.destroyed) silent.delete(place);
    const address = networkOf(socket.remoteAddress ?? "");
    const others = [...silent.values()].filter((other) => other.address === address);
    if (others.length >= mostAtOnce) mostSilent(others)?.socket.destroy();
    silent.set(placeOf(socket), { socket, address, heard: performance.now() });
  });
  const hear = ({ socket }: IncomingMessage) => silent.delete(placeOf(socket));
  server.on("request", hear);
  // Only if the server takes WebSockets: without a listener, Node.js answers their requests like any other.
  if (server.listenerCount("upgrade") > 0) server.on("upgrade", hear);
}

/** The same for a TLS socket and the plain one below it. */
function placeOf({ remoteAddress, remotePort }: Socket): string {
  return `${remoteAddress} ${remotePort}`;
}
