import type { RequestListener } from "node:http";
import { version } from "../../package.json" with { type: "json" };
import type { Service } from "../calls/Service";
import { type Endpoint, readObject, sendObject, serveEndpoints } from "./exchange";
import { takeFeedback } from "./feedback";
import { newGuest, renewGuest } from "./guests";
import { sendPicture, takePicture } from "./uploads";

/** Serves the app's HTTP endpoints, and the app itself. */
export function serveAppOrigin(service: Service, serveApp: RequestListener): RequestListener {
  const { settings } = service;
  const pictures = settings.buckets.map((bucket): [string, Endpoint] => [`GET /${bucket}/`, sendPicture(service)]);
  return serveEndpoints(
    {
      "GET /version": (_request, response) =>
        sendObject(response, { version, isForce: false, desc: updateText(service) }),
      "POST /configs/httpQuery": async (request, response) => {
        const { module } = await readObject(request);
        const found = module === "vexo" ? { islow: 0 } : { meeting_show_time: settings.scoreAfter };
        sendObject(response, { configs: [[JSON.stringify(found)]] });
      },
      "POST /request-uid-token": newGuest(service),
      "POST /update-uid-token": renewGuest(service),
      "POST /userFeedbackSec": takeFeedback(service),
      "PUT /upload/": takePicture(service),
      ...Object.fromEntries(pictures),
    },
    { origin: settings.appOrigin, service, otherwise: serveApp },
  );
}

/** Both languages in one text: a line before each names it. */
function updateText({ settings: { updateTexts } }: Service): string {
  return `lang[zh]\n${updateTexts.zh}\nlang[en]\n${updateTexts.en}`;
}
