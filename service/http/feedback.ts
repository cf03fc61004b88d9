import { createDecipheriv, createHmac, randomUUID } from "node:crypto";
import { createWriteStream } from "node:fs";
import { mkdir, rm } from "node:fs/promises";
import type { IncomingMessage } from "node:http";
import { devNull } from "node:os";
import { join } from "node:path";
import type { Readable } from "node:stream";
import { pipeline } from "node:stream/promises";
import busboy from "busboy";
import type { Ground } from "../ground/Ground";
import { callerAddress } from "../proofs/callerAddress";
import { Limit } from "../proofs/Limit";
import type { Store } from "../store/Store";
import { Arrivals } from "./Arrivals";
import { type Endpoint, HttpError } from "./exchange";
import { writeArriving } from "./writeArriving";

const largestArchive = 50_000_000;
const largestReport = 100_000;
/** Anybody may send feedback, so only the newest is kept. A script replaces its own network's logs, not all users'. */
const kept = { reports: 10_000, archives: 20, archivesOfOneNetwork: 5 };

/** The uploads of one network at one time. A whole class may rate its lesson at once, on slow phones. */
const mostAtOnce = 100;

/** Receives feedback about the app: an encrypted report, and the user's log if he agreed to send it. */
export function takeFeedback({ settings, store }: Ground): Endpoint {
  const folder = join(settings.dataFolder, "feedback");
  // New reports replace old ones: a script could delete those of all users. Whoever rates a meeting sends his log, too,
  // so the ratings of a whole class are kept, but few of its logs. A school has lessons every hour.
  const mayReport = { atAll: new Limit(300, 5), withLog: new Limit(5, 0.1) };
  const arrivals = new Arrivals(mostAtOnce);
  return async (request, response) => {
    const caller = callerAddress(request, settings);
    if (!mayReport.atAll.take(caller)) throw new HttpError(429, "too many reports");
    const sender = createHmac("sha256", settings.feedbackKey).update(caller).digest("hex").slice(0, 12);
    const archive = `${sender}-${randomUUID()}.zip`;
    const file = join(folder, archive);
    try {
      await mkdir(folder, { recursive: true, mode: 0o700 });
      const form = await arrivals.receive(request, caller, () =>
        readForm(request, file, () => mayReport.withLog.take(caller)),
      );
      const report = decryptReport(form.report, settings);
      const name = form.keepsArchive ? archive : "";
      store.run("INSERT INTO feedback (received, report, archive) VALUES (?, ?, ?)", Date.now(), report, name);
      await dropOld(store, folder, sender);
    } catch (error) {
      await rm(file, { force: true });
      throw error;
    }
    response.writeHead(204).end();
  };
}

async function dropOld(store: Store, folder: string, sender: string): Promise<void> {
  const archives = "SELECT id, archive FROM feedback WHERE archive LIKE ? ORDER BY id DESC LIMIT -1 OFFSET ?";
  // First the sender's own ones, so that those of others can stay.
  const limits = { [`${sender}-%`]: kept.archivesOfOneNetwork, "%.zip": kept.archives };
  for (const [names, newest] of Object.entries(limits)) {
    for (const { id, archive } of store.rows<{ id: number; archive: string }>(archives, names, newest)) {
      await rm(join(folder, archive), { force: true });
      store.run("UPDATE feedback SET archive = '' WHERE id = ?", id);
    }
  }
  store.run("DELETE FROM feedback WHERE id <= (SELECT max(id) FROM feedback) - ?", kept.reports);
}

/** The text of the report, which must be JSON. */
function decryptReport(encrypted: string, { feedbackKey, feedbackVector }: Ground["settings"]): string {
  try {
    const decipher = createDecipheriv("aes-128-cbc", feedbackKey, feedbackVector);
    const report = decipher.update(encrypted, "base64", "utf8") + decipher.final("utf8");
    JSON.parse(report);
    return report;
  } catch {
    throw new HttpError(400, "unreadable report");
  }
}

/** Reads the form's text field, and writes its file if it has one that may be kept. */
async function readForm(
  request: IncomingMessage,
  file: string,
  mayKeep: () => boolean,
): Promise<{ report: string; keepsArchive: boolean }> {
  let report = "";
  let keepsArchive = false;
  let archive: Readable | undefined;
  // If the upload breaks off, the file fails, too. Its error is kept here, since an unhandled one ends the process.
  let failure: Promise<unknown> = Promise.resolve();
  try {
    const form = busboy({
      headers: request.headers,
      limits: { parts: 10, files: 1, fileSize: largestArchive, fieldSize: largestReport },
    });
    form.on("field", (name, value) => {
      if (name === "nolvy") report = value;
    });
    form.on("file", (_name, stream) => {
      archive = stream;
      keepsArchive = mayKeep();
      const output = createWriteStream(keepsArchive ? file : devNull, { mode: 0o600 });
      failure = writeArriving([stream], output).then(
        () => undefined,
        (error) => error,
      );
    });
    await pipeline(request, form);
  } catch {
    await failure;
    throw new HttpError(400, "unreadable form");
  }
  const failed = await failure;
  if (failed) throw failed;
  if (archive && "truncated" in archive && archive.truncated) throw new HttpError(413, "archive too large");
  return { report, keepsArchive };
}
