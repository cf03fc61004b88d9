import { Zip, ZipDeflate } from "fflate";
import { KvLocalPlugin } from "../../bridges/KvLocalPlugin";
import { pause } from "../../platform/pause";
import { files } from "../../platform/storage/files";
import { KVConfig } from "../KVConfig";
import { getLogPath, KVLogger } from "./KVLogger";

const archive = "/temp/feedback.zip";

/**
 * Packs the app's logs for feedback and returns the archive's path. If a log cannot be read, the rest of its folder is
 * left out. Rejects if there is no log at all.
 */
export async function zipLogs(): Promise<string> {
  const pieces: Uint8Array[] = [];
  const zip = new Zip((error, piece) => {
    if (error) throw error;
    pieces.push(piece);
  });
  const folder = (await getLogPath()).replace(/\/$/, "");
  if (!folder) throw new Error("There is no log");
  await addFiles(zip, folder, "feedback compress error:  ", (path) => path.slice(path.lastIndexOf("/") + 1));

  const shared = await KvLocalPlugin.getiOSSharePath({ appGroup: KVConfig.getIOSAppGroup() });
  if (shared) {
    await addFiles(zip, `${shared}/extension`, "feedback compress extension error:  ", (path) =>
      path.slice(shared.length + 1),
    );
  }
  zip.end();
  await files.write(archive, new Uint8Array(await new Blob(pieces as BlobPart[]).arrayBuffer()));
  return archive;
}

/** In bytes. Packing that many takes much less time than a frame. */
const atOnce = 50_000;

/** Packs in small pieces with pauses between them, as a full log would block the page for longer than a frame. */
async function addFiles(zip: Zip, folder: string, words: string, nameOf: (path: string) => string): Promise<void> {
  try {
    for (const path of await files.list(folder, { deep: true })) {
      const content = await files.read(path);
      const entry = new ZipDeflate(nameOf(path));
      zip.add(entry);
      let start = 0;
      do {
        const end = start + atOnce;
        entry.push(content.subarray(start, end), end >= content.length);
        await pause(0);
        start = end;
      } while (start < content.length);
    }
  } catch (error) {
    KVLogger.logInfo(`${words}${error}`);
  }
}
