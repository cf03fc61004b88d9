import { readFileSync } from "node:fs";
import type { RequestListener } from "node:http";
import { join } from "node:path";
import sirv from "sirv";
import type { Origins } from "./store/accounts";

const pageHeaders = {
  "Content-Type": "text/html; charset=utf-8",
  "Cache-Control": "no-cache",
  // Only the app's own scripts run, and no other site can show the app in a frame.
  "Content-Security-Policy":
    "script-src 'self' 'wasm-unsafe-eval'; object-src 'none'; base-uri 'none'; frame-ancestors 'none'",
  // Only the app may use the devices, not the pages in its frames.
  "Permissions-Policy": "camera=(self), microphone=(self), display-capture=(self)",
};

/** Tells the page the app's own address, and that of the product's other pages. */
export function withOrigins(html: string, { appOrigin, siteOrigin }: Origins): string {
  return html
    .replace('name="app" content=""', `name="app" content="${appOrigin}"`)
    .replace('name="site" content=""', `name="site" content="${siteOrigin}"`);
}

/** Serves the files that the build made. */
export function serveBuiltApp(folder: string): (origins: Origins) => RequestListener {
  const files = sirv(folder, { brotli: true, gzip: true, immutable: true, maxAge: 31_536_000 });
  return (origins) => (request, response) => {
    const { pathname } = new URL(request.url ?? "/", "http://localhost");
    const page = pathname === "/" ? "index.html" : /^\/[\w-]+(\/[\w-]+)*\.html$/.test(pathname) ? pathname : undefined;
    if (page === undefined) {
      files(request, response, () => {
        response.writeHead(404).end();
      });
      return;
    }
    // Chromium can load a page ahead, while the user still types its address. There the app would change only a copy of
    // the tab's storage, and the last guest would be back after a reload. Without this page, it loads the app when needed.
    if (request.headers["sec-purpose"]?.includes("prerender")) {
      response.writeHead(503).end();
      return;
    }
    let html: string;
    try {
      html = readFileSync(join(folder, page), "utf8");
    } catch {
      response.writeHead(404).end();
      return;
    }
    response.writeHead(200, pageHeaders).end(withOrigins(html, origins));
  };
}
