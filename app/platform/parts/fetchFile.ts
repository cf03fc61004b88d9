import { PlatformError } from "../channels/Host";
import { within } from "../within";
import { onceEach } from "./once";

/** In milliseconds. After this time without a byte the connection is probably dead, and a new request is faster. */
const longestSilence = 15_000;
/** Counts the responses and pieces received for all files. */
let signs = 0;

/**
 * Loads a file of the build into the browser's cache, where later code finds it. Without this, some browsers never
 * retry a script that failed to load, until the page is reloaded.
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

/** On a slow line a file waits for others, so it times out only when none of them receives anything. */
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
