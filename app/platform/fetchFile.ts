import { PlatformError } from "./channels/Host";
import { onceEach } from "./onceEach";
import { within } from "./within";

/** In milliseconds. After so long without a byte the line is cut, and a new request is answered sooner than an old one. */
const longestSilence = 15_000;
let lastHeard = 0;

/**
 * Loads a file of the build into the browser's cache, which keeps it for good. What needs the file then finds it there. A
 * browser that asks for a script itself and gets none never asks again while the page lives.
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
  const since = performance.now();
  try {
    const result = await within(longestSilence, sign);
    lastHeard = performance.now();
    return result;
  } catch (error) {
    if (lastHeard < since) throw error;
    return heard(sign);
  }
}
