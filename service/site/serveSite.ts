import type { RequestListener } from "node:http";
import { createRequire } from "node:module";
import { dirname, join } from "node:path";
import sirv from "sirv";
import type { Service } from "../calls/Service";
import { serveEndpoints } from "../http/exchange";
import { callerAddress } from "../proofs/callerAddress";
import { bindEndpoints } from "./bind";
import { currentPlan } from "./currentPlan";
import { pageLanguage, sitePage } from "./pages";

/** Serves the product's other pages, on an origin of their own. */
export function serveSite(service: Service): RequestListener {
  const { appOrigin, siteOrigin } = service.settings;
  const assets = sirv(join(import.meta.dirname, "assets"), { etag: true, dev: true });
  const letters = sirv(
    join(dirname(createRequire(import.meta.url).resolve("@fontsource/lato/package.json")), "files"),
    {
      maxAge: 31_536_000,
    },
  );
  const headers = {
    "Content-Type": "text/html; charset=utf-8",
    // With "no-cache", "Back" and reopened tabs would still show the former time of a meeting.
    "Cache-Control": "no-store",
    // The app runs scripts in these pages, and nobody but the app may frame them.
    "Content-Security-Policy": `default-src 'self'; img-src data:; script-src 'self' 'unsafe-eval'; base-uri 'none'; form-action 'none'; frame-ancestors ${appOrigin}`,
    Vary: "Accept-Language, Sec-Fetch-Dest",
    // Addresses carry passwords and tickets.
    "Referrer-Policy": "no-referrer",
  };
  const pages: RequestListener = (request, response) => {
    const address = new URL(request.url ?? "/", siteOrigin);
    if (address.pathname === "/") {
      response.writeHead(302, { Location: appOrigin }).end();
      return;
    }
    const page = sitePage(address, {
      language: pageLanguage(address, request.headers["accept-language"]),
      insideApp: request.headers["sec-fetch-dest"] === "iframe",
      appOrigin,
      // Not the limit of joins: any website can load this page.
      planOf: (number) => currentPlan(service, number, `page ${callerAddress(request, service.settings)}`),
    });
    if (page) response.writeHead(200, headers).end(page);
    else {
      assets(request, response, () =>
        letters(request, response, () => {
          response.writeHead(404).end();
        }),
      );
    }
  };
  return serveEndpoints(bindEndpoints(service), { origin: siteOrigin, service, otherwise: pages });
}
