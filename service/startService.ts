import { randomUUID } from "node:crypto";
import { readFileSync } from "node:fs";
import { createServer, type RequestListener, type Server } from "node:http";
import { createServer as createSecureServer } from "node:https";
import type { AddressInfo } from "node:net";
import type { Service } from "./calls/Service";
import type { Ground } from "./ground/Ground";
import { consoleLog, type Log, runAlone } from "./ground/log";
import type { Settings } from "./ground/settings";
import { Timers } from "./ground/Timers";
import { unknownSettings } from "./ground/unknownSettings";
import { limitSilent } from "./http/limitSilent";
import { serveAppOrigin } from "./http/serveApp";
import { MediaServer } from "./media/server/MediaServer";
import { markAsRunning, refuseSecondService } from "./onlyService";
import { readForbiddenWords } from "./people/forbiddenWords";
import { updatePictures } from "./people/updatePictures";
import { Codes } from "./proofs/Codes";
import { Limit } from "./proofs/Limit";
import { limitCallers } from "./proofs/limitCallers";
import { Tickets } from "./proofs/Tickets";
import { Turns } from "./proofs/Turns";
import type { Connection } from "./rooms/Connection";
import { restoreRooms } from "./rooms/presence/restoreRooms";
import { Rooms } from "./rooms/Rooms";
import { serveConnections } from "./serveConnections";
import { serveSite } from "./site/serveSite";
import type { Origins } from "./store/accounts";
import { forgetGuests } from "./store/guests";
import { Store } from "./store/Store";

export interface RunningService {
  appOrigin: string;
  siteOrigin: string;
  /** For seeding while it runs. */
  store: Store;
  /** Whether sound and pictures go through a media server. */
  hasMediaServer: boolean;
  stop(): Promise<void>;
}

interface ServiceOptions {
  settings: Settings;
  /** Serves the app's own files, which contain the origins. */
  serveApp: (origins: Origins) => RequestListener;
  log?: Log;
}

export async function startService(options: ServiceOptions): Promise<RunningService> {
  const log = limitCallers(options.log ?? consoleLog);
  const settings = { ...options.settings };
  const { times } = settings;
  for (const name of unknownSettings(settings))
    log(`"${name}" in the settings has no effect: there is no setting of this name`);
  if (settings.socialDev && (settings.certificate || settings.listen)) {
    throw new Error("The setting socialDev is for a service that only localhost reaches");
  }
  await refuseSecondService(settings.dataFolder);
  const store = new Store(settings.dataFolder);
  const ground: Ground = { settings, store, log, timers: new Timers(log) };
  const connections = new Set<Connection>();
  const mediaServer = await MediaServer.start(settings, log);
  const rooms = new Rooms(ground, mediaServer && ((room) => mediaServer.open(room)));
  // High enough for a whole class that makes the same mistake.
  const wrongTries = {
    account: new Limit(10, 1),
    meeting: new Limit(50, 5),
    allAccounts: new Limit(80, 2),
    numbers: new Limit(400, 100),
  };
  const service: Service = {
    ...ground,
    epoch: randomUUID(),
    connections,
    rooms,
    isForbidden: readForbiddenWords(settings.forbiddenWords),
    codes: new Codes(settings.dataFolder, times, wrongTries.allAccounts),
    wrongTries,
    mayAdd: {
      words: new Limit(2_000_000, 6_000_000),
      // A pen that never rests adds 300 KB a minute. Pages can need seconds to draw a megabyte.
      strokes: new Limit(1_000_000, 1_200_000),
      streams: new Limit(5_000_000, 12_000_000),
    },
    mayGetTickets: new Limit(1000, 100),
    mayPlan: new Limit(500, 1),
    mayRefresh: { user: new Limit(10, 2), all: new Limit(5, 1200), waiting: new Set() },
    passwordChecks: new Turns(),
    tickets: {
      login: new Tickets(times.ticket),
      social: new Tickets(times.ticket),
      credit: new Tickets(times.credit),
      binding: new Tickets(times.binding),
      upload: new Tickets(times.ticket),
    },
  };

  // Each server's pages contain the other's origin, so both listen before one of them answers.
  const site = await listen(settings, settings.siteOrigin, settings.listen?.sitePort);
  const app = await listen(settings, settings.appOrigin, settings.listen?.appPort);
  Object.assign(settings, { siteOrigin: site.origin, appOrigin: app.origin });
  const { port } = app.server.address() as AddressInfo;
  const place = { host: settings.listen?.host ?? "localhost", port, origin: app.origin };
  const removeMark = markAsRunning(settings.dataFolder, place);
  site.server.on("request", serveSite(service));
  app.server.on("request", serveAppOrigin(service, options.serveApp(settings)));

  updatePictures(store, settings);
  restoreRooms(service.rooms, service);
  const forgetOld = () => {
    runAlone(log, () => forgetGuests(store));
    ground.timers.after(3600, forgetOld);
  };
  forgetOld();

  const endConnections = serveConnections(service, connections, app.server);
  // Behind a proxy, all connections come from the proxy, which has limits of its own.
  if (!settings.listen) for (const { server } of [app, site]) limitSilent(server);

  return {
    appOrigin: app.origin,
    siteOrigin: site.origin,
    store,
    hasMediaServer: mediaServer !== undefined,
    async stop() {
      await Promise.all([endConnections(), close(app.server), close(site.server), mediaServer?.stop()]);
      ground.timers.stop();
      store.close();
      removeMark();
    },
  };
}

/** Listens on the origin's port, or on the port that a proxy uses. Port 0 takes any free one. */
async function listen({ certificate, listen }: Settings, origin: string, innerPort?: number) {
  const address = new URL(origin);
  const server: Server = certificate ? createServerWith(certificate) : createServer();
  const port = innerPort ?? Number(address.port || (certificate ? 443 : 80));
  const host = listen?.host ?? (certificate ? undefined : "localhost");
  await new Promise<void>((resolve, reject) => {
    server.once("error", (error: NodeJS.ErrnoException) => {
      const names = listen ? "listen" : "appOrigin, siteOrigin";
      const taken = `Port ${port} is taken: choose others in settings.json (${names})`;
      reject(error.code === "EADDRINUSE" ? new Error(taken) : error);
    });
    server.listen({ port, ...(host ? { host } : {}) }, resolve);
  });
  if (address.port === "0") address.port = String((server.address() as AddressInfo).port);
  return { server, origin: address.origin };
}

function createServerWith({ key, cert }: NonNullable<Settings["certificate"]>): Server {
  try {
    return createSecureServer({ key: readFileSync(key), cert: readFileSync(cert) });
  } catch (error) {
    const files = `(cert: "${cert}", key: "${key}")`;
    throw new Error(`The certificate in the settings ${files} cannot be used: ${(error as Error).message}`);
  }
}

function close(server: Server): Promise<void> {
  return new Promise((resolve) => {
    server.close(() => resolve());
    server.closeAllConnections();
  });
}
