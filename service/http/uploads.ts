import { mkdir, readFile, writeFile } from "node:fs/promises";
import { join } from "node:path";
import type { Service } from "../calls/Service";
import { type Endpoint, HttpError, readBody } from "./exchange";

const largestPicture = 5_000_000;

/** The pictures that are taken, by their first bytes. */
function pictureType(bytes: Buffer): string | undefined {
  const begins = (text: string, at = 0) => bytes.toString("latin1", at, at + text.length) === text;
  if (begins("\x89PNG\r\n\x1a\n")) return "image/png";
  if (begins("\xff\xd8\xff")) return "image/jpeg";
  if (begins("RIFF") && begins("WEBP", 8)) return "image/webp";
  return undefined;
}

/** Keeps a picture for whoever holds a token for just this bucket and name, and answers with its address. */
export function takePicture({ settings, store, tickets }: Service): Endpoint {
  return async (request, response, path) => {
    const [, , bucket = "", name = "", ...more] = path.split("/");
    const ticket = tickets.upload.use(request.headers.authorization ?? "");
    if (!ticket || ticket.bucket !== bucket || ticket.name !== name || more.length > 0) {
      throw new HttpError(403, "no token for this picture");
    }
    const bytes = await readBody(request, largestPicture);
    const type = pictureType(bytes);
    if (!type) throw new HttpError(415, "no PNG, JPEG or WebP");
    const folder = join(settings.dataFolder, "uploads", bucket);
    await mkdir(folder, { recursive: true, mode: 0o700 });
    try {
      await writeFile(join(folder, name), bytes, { flag: "wx", mode: 0o600 });
    } catch (error) {
      if ((error as NodeJS.ErrnoException).code === "EEXIST") throw new HttpError(409, "exists already");
      throw error;
    }
    store.run("INSERT INTO uploads (bucket, name, uid, type) VALUES (?, ?, ?, ?)", bucket, name, ticket.uid, type);
    response.writeHead(201, { "Content-Type": "text/plain" }).end(`${settings.appOrigin}/${bucket}/${name}`);
  };
}

/** Sends a picture. The size that an address may ask for is left to the browser. */
export function sendPicture({ settings, store }: Service): Endpoint {
  return async (_request, response, path) => {
    const [, bucket = "", name = ""] = path.split("/");
    const found = store.row<{ type: string }>("SELECT type FROM uploads WHERE bucket = ? AND name = ?", bucket, name);
    if (!found) throw new HttpError(404, "no such picture");
    const picture = await readFile(join(settings.dataFolder, "uploads", bucket, name));
    response
      .writeHead(200, {
        "Content-Type": found.type,
        "Cache-Control": "public, max-age=31536000, immutable",
        "X-Content-Type-Options": "nosniff",
      })
      .end(picture);
  };
}
