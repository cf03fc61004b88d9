import { tryLater } from "../../protocol/tryLater";
import { Refusal } from "../ground/results";
import type { Method, Methods } from "./Method";
import type { Caller } from "./Service";

/**
 * Answers a call. What it adds to the logs of rooms counts for its user: he could write more than others can read, and they
 * would be cut off. Who says too much is refused. Who draws too much waits before his next request, since a stroke that is
 * refused vanishes.
 */
export function counted<Answer>(
  { service: { rooms, mayAdd }, connection: { identity } }: Caller,
  kind: "words" | "strokes",
  answer: () => Answer,
): Answer {
  if (!identity) return answer();
  if (kind === "words" && !mayAdd.words.hasLeft(identity.uid)) throw new Refusal(tryLater);
  const before = rooms.logs.written;
  try {
    return answer();
  } finally {
    const added = rooms.logs.written - before;
    if (added > 0) mayAdd[kind].count(identity.uid, added);
  }
}

/** Resolves as soon as somebody who has drawn too much may go on. */
export async function untilMayDraw({ service, connection: { identity } }: Caller): Promise<void> {
  const wait = identity ? service.mayAdd.strokes.wait(identity.uid) : 0;
  if (wait > 0) await new Promise<void>((resolve) => service.timers.after(wait / 1000, resolve));
}

/** In letters, what the others hear of a stream that comes, changes or goes. */
const streamNews = 300;

/** The media's methods. What they tell the others stands in no log, and counts as strokes do. */
export function countedMedia(methods: Methods): Methods {
  const count =
    (method: Method): Method =>
    async (args, caller) => {
      await untilMayDraw(caller);
      const { service, connection } = caller;
      // What names nobody goes to the media server, or is such news.
      const size = args.to === undefined ? streamNews : JSON.stringify(args).length;
      if (connection.identity) service.mayAdd.strokes.count(connection.identity.uid, size);
      return method(args, caller);
    };
  return Object.fromEntries(Object.entries(methods).map(([name, method]) => [name, count(method)]));
}
