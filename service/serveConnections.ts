import type { IncomingMessage, Server } from "node:http";
import type { Duplex } from "node:stream";
import { setTimeout } from "node:timers/promises";
import { WebSocketServer } from "ws";
import { type CallFrame, largestCall } from "../protocol/frames";
import { remindGuests } from "./accounts/guestMethods";
import { followSignIns } from "./accounts/session";
import { answerCall } from "./answerCall";
import type { Service } from "./calls/Service";
import { runAlone } from "./ground/log";
import { callerAddress } from "./proofs/callerAddress";
import { mostSilent } from "./proofs/mostSilent";
import { CallQueue } from "./rooms/CallQueue";
import { CallError, Connection } from "./rooms/Connection";
import { loseConnection } from "./rooms/presence/loseConnection";

/** In bytes: a character may take three. The app sends nothing larger, so a larger frame ends the connection. */
const largestFrame = 3 * largestCall;

/**
 * In how many pieces a frame may arrive. Each takes 200 bytes in memory, and a script could send single bytes. The largest
 * call takes 2000 pieces on a slow line.
 */
const mostPieces = 3000;

/** The WebSocket's code for a service that restarts. */
const restarting = 1012;
/** In milliseconds. Sockets that have not closed by then are cut off. */
const longestGoodbye = 1000;

/**
 * The connections of strangers from one address that may be open. Users wait there for their codes, and all guests of a
 * school for their meetings. With more pages than places, they would cut each other off again and again.
 */
const mostStrangers = 1000;

/** Accepts WebSockets from the app's pages only. Returns a function that closes them all. */
export function serveConnections(service: Service, connections: Set<Connection>, server: Server): () => Promise<void> {
  const { settings, log, codes } = service;
  const sockets = new WebSocketServer({
    noServer: true,
    maxPayload: largestFrame,
    maxFragments: mostPieces,
    maxBufferedChunks: mostPieces,
  });
  const queue = new CallQueue();
  let stopped = false;
  let missesAddresses = false;
  /** A script can be any number of guests, so they count as strangers until they are in a meeting. */
  const isStranger = (one: Connection) => !one.identity || (one.identity.guest && !service.rooms.seatOf(one));

  sockets.on("connection", (socket, request) => {
    const address = callerAddress(request, settings);
    if (settings.listen && !request.headers["x-forwarded-for"] && !missesAddresses) {
      missesAddresses = true;
      log("The proxy sends no X-Forwarded-For, so all users together have the limits of one");
    }
    const answer = (call: CallFrame) => {
      // The answer would not arrive, and the app asks again.
      if (stopped) throw new CallError("failed", "The service stops");
      return answerCall(call, { service, connection });
    };
    const connection: Connection = new Connection(socket, address, queue, answer, log);
    request.socket.on("data", ({ length }) => connection.receive(length, isStranger(connection)));
    const strangers = [...connections].filter(
      (other) => other.address === address && isStranger(other) && other.isOpen,
    );
    if (strangers.length >= mostStrangers) mostSilent(strangers)?.end();
    connections.add(connection);
    connection.onEnd((code) => {
      connections.delete(connection);
      if (!stopped) loseConnection(service.rooms, service, connection, code);
    });
  });

  server.on("upgrade", (request: IncomingMessage, socket: Duplex, head) => {
    const { origin } = request.headers;
    if (request.url !== "/ws" || origin !== settings.appOrigin) {
      const page = String(origin).slice(0, 100);
      if (origin !== settings.appOrigin)
        log(`a page of ${page} refused: appOrigin is ${settings.appOrigin}`, callerAddress(request, settings));
      // The refused client may close the socket first.
      socket.on("error", () => {});
      socket.end("HTTP/1.1 403 Forbidden\r\n\r\n", () => socket.destroy());
      return;
    }
    sockets.handleUpgrade(request, socket, head, (open) => sockets.emit("connection", open, request));
  });

  const rounds = setInterval(() => {
    for (const connection of connections) connection.ping();
    runAlone(log, () => remindGuests(service));
    runAlone(log, () => followSignIns(service));
    runAlone(log, () => codes.forgetExpired());
  }, settings.times.ping * 1000);

  return async () => {
    stopped = true;
    clearInterval(rounds);
    // The `once` of Node.js would fail after an invalid frame, and all other pages would be cut off.
    const ends = [...sockets.clients].map((socket) => new Promise((resolve) => socket.once("close", resolve)));
    for (const connection of connections) connection.close(restarting);
    await Promise.race([Promise.all(ends), setTimeout(longestGoodbye, undefined, { ref: false })]);
    for (const socket of sockets.clients) socket.terminate();
  };
}
