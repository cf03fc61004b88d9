import type { IncomingMessage, RequestListener, ServerResponse } from "node:http";
import type { Socket } from "node:net";
import { finished, type Readable } from "node:stream";
import type { Log } from "../ground/log";
import type { Settings } from "../ground/settings";
import { callerAddress } from "../proofs/callerAddress";

/** What an endpoint throws to refuse a request. */
export class HttpError extends Error {
  constructor(
    readonly status: number,
    message: string,
  ) {
    super(message);
  }
}

export type Endpoint = (request: IncomingMessage, response: ServerResponse, path: string) => void | Promise<void>;

interface Served {
  readonly settings: Pick<Settings, "listen">;
  readonly log: Log;
}

/**
 * Finds the endpoint by method and path; a path that ends in "/" serves all below it. Requests other than GET are
 * accepted from pages of this origin only.
 */
export function serveEndpoints(
  endpoints: Record<string, Endpoint>,
  { origin, service, otherwise }: { origin: string; service: Served; otherwise: RequestListener },
): RequestListener {
  return async (request, response) => {
    // Read first: a request that is refused while it arrives loses its socket.
    const caller = callerAddress(request, service.settings);
    const log = (line: string) => service.log(line, caller);
    await untilItsTurn(request, response);
    if (request.socket.destroyed) return;
    response.on("pipe", (file: Readable) => endTogether(file, response, log));
    const { method = "", url = "/", headers } = request;
    const path = url.replace(/[?#].*/s, "");
    const name = `${method} ${path}`;
    const key = Object.hasOwn(endpoints, name) ? name : `${method} ${path.replace(/(?<=^\/[^/]+\/).*/s, "")}`;
    const endpoint = Object.hasOwn(endpoints, key) ? endpoints[key] : undefined;
    try {
      // Such as "///".
      if (!URL.canParse(url, "http://localhost")) throw new HttpError(404, "no address");
      if (!endpoint) return otherwise(request, response);
      if (method !== "GET" && headers.origin !== origin) {
        throw new HttpError(403, `from a page of ${String(headers.origin).slice(0, 100)}, not of ${origin}`);
      }
      await endpoint(request, response, path);
    } catch (error) {
      const status = error instanceof HttpError ? error.status : 500;
      log(`${key} refused: ${status} ${error instanceof HttpError ? error.message : (error as Error)?.stack}`);
      // The rest of the request is not read.
      if (!response.headersSent) response.writeHead(status, { Connection: "close" });
      response.end();
    }
  };
}

/** The last answer on each connection, and how many requests wait for their turn. */
const queues = new WeakMap<Socket, { last?: ServerResponse; waiting: number }>();
const mostWaiting = 10;

/**
 * Browsers wait for each answer. A script that does not wait could open thousands of files with one connection, or keep
 * the service from reading anything else.
 */
async function untilItsTurn(request: IncomingMessage, answer: ServerResponse): Promise<void> {
  const { socket } = request;
  const queue = queues.get(socket) ?? { waiting: 0 };
  const former = queue.last;
  queues.set(socket, queue);
  queue.last = answer;
  // A browser may have all of a file before its stream has ended here.
  if (!former || former.writableFinished) return;
  queue.waiting += 1;
  // This closes the connection, too. If it were only closed, each of thousands of requests would get an error of its own.
  if (queue.waiting > mostWaiting) request.destroy();
  else await new Promise((resolve) => finished(former, resolve));
  queue.waiting -= 1;
}

/** Otherwise a file would stay open after its page was closed, and a missing one would end the service. */
function endTogether(file: Readable, response: ServerResponse, log: Log): void {
  file.on("error", (error) => {
    log(`a file cannot be sent: ${error.message}`);
    response.destroy();
  });
  finished(response, () => file.destroy());
}

/** A network sends 100 KB in some 70 pieces. A script could send single bytes, each of which takes 30 in memory. */
const mostPieces = 1000;

export async function readBody(request: IncomingMessage, limit: number): Promise<Buffer> {
  const pieces: Buffer[] = [];
  let size = 0;
  for await (const piece of request) {
    size += piece.length;
    if (size > limit || pieces.length === mostPieces) throw new HttpError(413, "too large");
    pieces.push(piece);
  }
  return Buffer.concat(pieces);
}

/** Reads the JSON object in the body. Ignores the content type, since the app sends an invalid one. */
export async function readObject(request: IncomingMessage): Promise<Record<string, unknown>> {
  const body = await readBody(request, 100_000);
  try {
    const value: unknown = JSON.parse(body.toString());
    if (typeof value === "object" && value !== null && !Array.isArray(value)) return value as Record<string, unknown>;
  } catch {
    // Refused below.
  }
  throw new HttpError(400, "no JSON object");
}

export function sendObject(response: ServerResponse, value: object): void {
  response.writeHead(200, { "Content-Type": "application/json", "Cache-Control": "no-store" });
  response.end(JSON.stringify(value));
}
