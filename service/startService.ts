import { readFileSync } from "node:fs";
import { createServer, type IncomingMessage, type RequestListener, type Server } from "node:http";
import { createServer as createSecureServer } from "node:https";
import type { AddressInfo } from "node:net";
import { WebSocketServer } from "ws";
import { Connection } from "./Connection";
import { answerCall } from "./channels";
import { consoleLog, type Log } from "./log";
import type { Settings } from "./settings";

export interface RunningService {
  appOrigin: string;
  siteOrigin: string;
  stop(): Promise<void>;
}

interface ServiceOptions {
  settings: Settings;
  /** Serves the app's own files; knows the site's origin by then. */
  serveApp: (siteOrigin: string) => RequestListener;
  log?: Log;
}

/** A frame beyond this ends its connection; smaller ones over the limit are answered with an error. */
const largestFrame = 8_000_000;

export async function startService({ settings, serveApp, log = consoleLog }: ServiceOptions): Promise<RunningService> {
  const site = await listen(settings, settings.siteOrigin, (_request, response) => response.writeHead(404).end());
  const app = await listen(settings, settings.appOrigin, serveApp(site.origin));

  const sockets = new WebSocketServer({ noServer: true, maxPayload: largestFrame });
  sockets.on("connection", (socket) => {
    new Connection(socket, (connection, call) => answerCall(connection, call, settings), log);
  });
  app.server.on("upgrade", (request: IncomingMessage, socket, head) => {
    if (request.url !== "/ws" || request.headers.origin !== app.origin) {
      socket.end("HTTP/1.1 403 Forbidden\r\n\r\n");
      return;
    }
    sockets.handleUpgrade(request, socket, head, (open) => sockets.emit("connection", open, request));
  });

  return {
    appOrigin: app.origin,
    siteOrigin: site.origin,
    async stop() {
      for (const socket of sockets.clients) socket.terminate();
      await Promise.all([close(app.server), close(site.server)]);
    },
  };
}

/** Listens where the origin says. Port 0 takes any free one. */
async function listen({ certificate }: Settings, wanted: string, listener: RequestListener) {
  const address = new URL(wanted);
  const server: Server = certificate
    ? createSecureServer({ key: readFileSync(certificate.key), cert: readFileSync(certificate.cert) }, listener)
    : createServer(listener);
  const port = Number(address.port || (certificate ? 443 : 80));
  await new Promise<void>((resolve, reject) => {
    server.once("error", reject);
    server.listen({ port, ...(certificate ? {} : { host: "localhost" }) }, resolve);
  });
  address.protocol = certificate ? "https:" : "http:";
  address.port = String((server.address() as AddressInfo).port);
  return { server, origin: address.origin };
}

function close(server: Server): Promise<void> {
  return new Promise((resolve) => {
    server.close(() => resolve());
    server.closeAllConnections();
  });
}
