import { createWriteStream } from "node:fs";
import { mkdir, open, readFile, rm } from "node:fs/promises";
import type { IncomingMessage } from "node:http";
import { join } from "node:path";
import { Transform } from "node:stream";
import type { Service } from "../calls/Service";
import { findAccount } from "../store/accounts";
import type { Store } from "../store/Store";
import { Arrivals } from "./Arrivals";
import { type Endpoint, HttpError } from "./exchange";
import { readPicture } from "./readPicture";
import { writeArriving } from "./writeArriving";

const largestPicture = 5_000_000;
/** For each user. */
const mostAtOnce = 2;
const mostKept = 3;

/** In pixels. Whoever sees a picture needs memory for all of them, however small the file is. */
const longestSide = 2048;

/** Stores a picture if the token is for this bucket and name, and answers with the picture's address. */
export function takePicture({ settings, store, tickets }: Service): Endpoint {
  const folder = join(settings.dataFolder, "uploads");
  const arrivals = new Arrivals(mostAtOnce);
  return async (request, response, path) => {
    const [, , bucket = "", name = "", ...more] = path.split("/");
    const ticket = tickets.upload.use(request.headers.authorization ?? "");
    if (!ticket || ticket.bucket !== bucket || ticket.name !== name || more.length > 0) {
      throw new HttpError(403, "no token for this picture");
    }
    if (Number(request.headers["content-length"]) > largestPicture) throw new HttpError(413, "too large");
    const { uid } = ticket;
    await mkdir(join(folder, bucket), { recursive: true, mode: 0o700 });
    const type = await arrivals.receive(request, uid, () => writePicture(request, join(folder, bucket, name)));
    store.run("INSERT INTO uploads (bucket, name, uid, type) VALUES (?, ?, ?, ?)", bucket, name, uid, type);
    await dropOld(store, folder, uid);
    response.writeHead(201, { "Content-Type": "text/plain" }).end(`${settings.appOrigin}/${bucket}/${name}`);
  };
}

/** Writes a picture while it arrives, and returns its type. Deletes a picture that is refused. */
async function writePicture(request: IncomingMessage, file: string): Promise<string> {
  let size = 0;
  const check = new Transform({
    transform(piece: Buffer, _encoding, pass) {
      size += piece.length;
      pass(size > largestPicture ? new HttpError(413, "too large") : null, piece);
    },
  });
  try {
    await writeArriving([request, check], createWriteStream(file, { flags: "wx", mode: 0o600 }));
    const picture = readPicture(await readFile(file));
    if (!picture) throw new HttpError(415, "no PNG, JPEG or WebP");
    if (Math.max(picture.width, picture.height) > longestSide) throw new HttpError(413, "too many pixels");
    return picture.type;
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === "EEXIST") throw new HttpError(409, "exists already");
    await rm(file, { force: true });
    throw error;
  }
}

/** Keeps a user's newest pictures, and the one that his account shows. */
async function dropOld(store: Store, folder: string, uid: string): Promise<void> {
  const own = "SELECT bucket, name FROM uploads WHERE uid = ? ORDER BY rowid DESC LIMIT -1 OFFSET ?";
  const shown = findAccount(store, uid)?.images;
  for (const { bucket, name } of store.rows<{ bucket: string; name: string }>(own, uid, mostKept)) {
    if (shown?.endsWith(`/${bucket}/${name}`)) continue;
    store.run("DELETE FROM uploads WHERE bucket = ? AND name = ?", bucket, name);
    await rm(join(folder, bucket, name), { force: true });
  }
}

/** Sends a picture. Ignores the size in the address: the browser scales the picture. */
export function sendPicture({ settings, store }: Service): Endpoint {
  return async (_request, response, path) => {
    const [, bucket = "", name = ""] = path.split("/");
    const found = store.row<{ type: string }>("SELECT type FROM uploads WHERE bucket = ? AND name = ?", bucket, name);
    if (!found) throw new HttpError(404, "no such picture");
    const picture = await open(join(settings.dataFolder, "uploads", bucket, name));
    response.writeHead(200, {
      "Content-Type": found.type,
      "Cache-Control": "public, max-age=31536000, immutable",
      "X-Content-Type-Options": "nosniff",
    });
    picture.createReadStream({ highWaterMark: 16_384 }).pipe(response);
  };
}
