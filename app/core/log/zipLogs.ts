import { Zip, ZipDeflate } from "fflate";
import { KvLocalPlugin } from "../../bridges/KvLocalPlugin";
import { files } from "../../platform/storage/files";
import { KVConfig } from "../KVConfig";
import { getLogPath, KVLogger } from "./KVLogger";

const archive = "/temp/feedback.zip";

/**
 * Packs the app's logs, which travel with feedback, and gives the archive's path. A log that cannot be read ends the
 * packing of its folder; without any archive it rejects.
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

/** Bytes that are packed in well under a frame's time. */
const atOnce = 50_000;

/** One after the other and piece by piece, giving way in between: packing a full log takes longer than a frame. */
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
        await new Promise((resolve) => setTimeout(resolve));
        start = end;
      } while (start < content.length);
    }
  } catch (error) {
    KVLogger.logInfo(`${words}${error}`);
  }
}
