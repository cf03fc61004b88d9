import { PlatformError } from "../channels/Host";
import { fetchFile } from "./fetchFile";
import { onceEach } from "./once";

/** Browsers' errors for a script that does not load although its file was fetched: their cache is off or full. */
const notLoaded = /dynamically imported module|module script failed/i;

let imports = 0;

/** Whether a part is loading. The user may be waiting for it. */
export const isPartUnderway = () => imports > 0;

/**
 * The build puts this around each `import()`, with the names of all files that the part needs. The import starts when
 * they are loaded, so a part that failed to load can be retried.
 */
export async function importPart<Part>(load: () => Promise<Part>, files: readonly string[] = []): Promise<Part> {
  const addresses = files.map((file) => `/${file}`);
  imports += 1;
  try {
    await Promise.all(addresses.map(fetchFile));
    const styles = addresses.filter((address) => address.endsWith(".css"));
    const [part] = await Promise.all([load(), ...styles.map(addStyles)]);
    return part;
  } catch (error) {
    const isLost = error instanceof TypeError && notLoaded.test(error.message);
    throw isLost ? new PlatformError("lost", error.message) : error;
  } finally {
    imports -= 1;
  }
}

const addStyles = onceEach(async (address) => {
  if (document.querySelector(`link[rel="stylesheet"][href="${address}"]`)) return;
  const link = Object.assign(document.createElement("link"), { rel: "stylesheet", crossOrigin: "", href: address });
  await new Promise((resolve, reject) => {
    link.onload = resolve;
    link.onerror = () => {
      link.remove();
      reject(new PlatformError("lost", `The styles "${address}" are not loaded`));
    };
    // After the page's own styles, which the build puts at the end of the body: a part overrides those of the kit.
    document.body.append(link);
  });
});
