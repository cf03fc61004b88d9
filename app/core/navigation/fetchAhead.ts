import { fetchFile } from "../../platform/parts/fetchFile";
import { isPartUnderway } from "../../platform/parts/importPart";
import { LocalStorage } from "../preferences/LocalStorage";

/** Few enough to leave the line to whatever else the app asks for. */
const atOnce = 3;

/** In milliseconds. */
const pauseAfterFailure = 10_000;

/**
 * Fetches the files of all parts while nobody waits for one, so that from then on each opens without a network. Does not
 * give up: the network may be back in a moment.
 */
export async function fetchAhead(): Promise<void> {
  // The build has put it there.
  const list = document.querySelector<HTMLMetaElement>('meta[name="parts"]')?.content;
  if (!list) return;
  // Once a day, for a browser that needs room drops what it has not used for long.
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

function pause(milliseconds: number): Promise<void> {
  return new Promise((resolve) => setTimeout(resolve, milliseconds));
}

function idleMoment(): Promise<unknown> {
  // Safari has no word for it.
  return "requestIdleCallback" in window ? new Promise((resolve) => requestIdleCallback(resolve)) : pause(20);
}
