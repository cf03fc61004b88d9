import { fetchFile } from "../../platform/parts/fetchFile";
import { isPartUnderway } from "../../platform/parts/importPart";
import { pause } from "../../platform/pause";
import { LocalStorage } from "../preferences/LocalStorage";

/** Parallel downloads. Only a few, to leave bandwidth for the app's other requests. */
const atOnce = 3;

/** In milliseconds. */
const pauseAfterFailure = 10_000;

/**
 * Fetches the files of all lazily loaded parts while the app is idle, so that they open without a network later.
 * Retries until it succeeds.
 */
export async function fetchAhead(): Promise<void> {
  // The build adds this tag.
  const list = document.querySelector<HTMLMetaElement>('meta[name="parts"]')?.content;
  if (!list) return;
  // Repeated once a day, as a browser that runs out of space deletes files that it has not used for long.
  const done = `${list} ${new Date().toDateString()}`;
  if ((await LocalStorage.get("fetchedParts")) === done) return;

  const files = await untilItWorks<string[]>(async () => (await fetch(list)).json());
  const fetchRest = async () => {
    for (let file = files.shift(); file; file = files.shift()) {
      const address = `/${file}`;
      await untilItWorks(() => fetchFile(address));
    }
  };
  await Promise.all(Array.from({ length: atOnce }, fetchRest));
  await LocalStorage.set("fetchedParts", done);
}

async function untilItWorks<Result>(work: () => Promise<Result>): Promise<Result> {
  for (;;) {
    while (isPartUnderway()) await pause(100);
    await idleMoment();
    try {
      return await work();
    } catch {
      await pause(pauseAfterFailure);
    }
  }
}

function idleMoment(): Promise<unknown> {
  // Safari has no `requestIdleCallback`.
  return "requestIdleCallback" in window ? new Promise((resolve) => requestIdleCallback(resolve)) : pause(20);
}
