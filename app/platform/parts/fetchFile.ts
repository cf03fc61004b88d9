import { PlatformError } from "../channels/Host";
import { within } from "../within";
import { onceEach } from "./once";

/** In milliseconds. After so long without a byte the line is cut, and a new request is answered sooner than an old one. */
const longestSilence = 15_000;
/** All that came for any file so far. */
let signs = 0;

/**
 * Loads a file of the build into the browser's cache, which keeps it for good. What needs the file then finds it there. Some
 * browsers that ask for a script themselves and get none never ask again while the page lives.
 */
export const fetchFile = onceEach(async (address) => {
  const ending = new AbortController();
  try {
    const response = await heard(fetch(address, { signal: ending.signal }));
    if (!response.ok) throw new Error(`The service answers ${response.status}`);
    const reader = response.body?.getReader();
    while (reader && !(await heard(reader.read())).done);
  } catch (error) {
    ending.abort();
    throw new PlatformError("lost", `"${address}" is not loaded: ${error}`);
  }
});

/** On a slow line a file waits for others: it is given up only when nothing comes for them either. */
async function heard<Sign>(sign: Promise<Sign>): Promise<Sign> {
  const before = signs;
  try {
    const result = await within(longestSilence, sign);
    signs += 1;
    return result;
  } catch (error) {
    if (signs === before) throw error;
    return heard(sign);
  }
}
