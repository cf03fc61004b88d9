import { readFileSync } from "node:fs";
import type { RequestListener } from "node:http";
import { resolve } from "node:path";
import { createServer, normalizePath, resolveConfig } from "vite";
import { freePort } from "../service/ground/freePort";
import { readSettings, writeFirstSettings } from "../service/ground/settings";
import { withOrigins } from "../service/serveBuiltApp";
import type { RunningService, startService } from "../service/startService";
import type { Origins } from "../service/store/accounts";

/** The app with hot reload, and the service, which restarts when one of its files changes: all in one process. */
const file = process.env.KESTOVA_SETTINGS ?? "settings.json";
writeFirstSettings(file);
// Passed as an object: with a configuration file, Vite would restart whenever a file that it imports changes.
const { default: config } = await import("../vite.config");
const vite = await createServer({
  ...config,
  configFile: false,
  // Vite's usual port for hot reload may be taken by another copy of this project.
  server: { middlewareMode: true, ws: { port: await freePort() }, fs: { deny: await secretFiles() } },
  appType: "custom",
});

/** Files that must not be readable through the port: the settings, the stored data, and what Vite denies by default. */
async function secretFiles(): Promise<string[]> {
  const { server } = await resolveConfig({ configFile: false }, "serve");
  const pattern = (path: string) => normalizePath(resolve(path)).replaceAll(/[[\]{}()!*?@+]/g, "\\$&");
  return [...server.fs.deny, pattern(file), `${pattern(readSettings(file).dataFolder)}/**`];
}

const serveApp =
  (origins: Origins): RequestListener =>
  (request, response) => {
    vite.middlewares(request, response, async () => {
      const { pathname } = new URL(request.url ?? "/", "http://localhost");
      if (pathname !== "/") {
        response.writeHead(404).end();
        return;
      }
      const html = await vite.transformIndexHtml("/", readFileSync("index.html", "utf8"));
      response.writeHead(200, { "Content-Type": "text/html; charset=utf-8" }).end(withOrigins(html, origins));
    });
  };

let service: RunningService | undefined;
let starting = start().catch((error) => {
  console.error(`\nKestova cannot start: ${error instanceof Error ? error.message : error}\n`);
  process.exit(1);
});

async function start(): Promise<void> {
  const fresh = (await vite.ssrLoadModule("/service/startService.ts")) as { startService: typeof startService };
  service = await fresh.startService({ settings: readSettings(file), serveApp });
  console.info(`Kestova is ready: open ${service.appOrigin}`);
}

async function restart(): Promise<void> {
  try {
    await service?.stop();
    service = undefined;
    await start();
  } catch (error) {
    console.error(error);
  }
}

// Generated files are deleted and written one by one: wait until all are done.
let settling: NodeJS.Timeout | undefined;
vite.watcher.on("all", (_event, changed) => {
  if (!/[\\/](service|protocol)[\\/]/.test(changed)) return;
  clearTimeout(settling);
  settling = setTimeout(() => {
    starting = starting.then(restart);
  }, 200);
});
