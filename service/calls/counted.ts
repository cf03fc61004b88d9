import { tryLater } from "../../protocol/tryLater";
import { isValueMap } from "../../protocol/values";
import { Refusal } from "../ground/results";
import type { Method, Methods } from "./Method";
import type { Caller } from "./Service";

/** In characters: what a call counts at least. It keeps the pages that get its news busy, however short it is. */
const smallestCall = 3000;

/**
 * Answers a call, and counts for its user what it adds to the logs of rooms: a flood would cut off members who cannot
 * read so fast. Too many words are refused. Too many strokes delay the next one, since a refused stroke is lost.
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
    // With thousands of tiny events, everybody whose line breaks for a moment would have missed too many to catch up.
    const least = kind === "words" ? smallestCall : 0;
    if (added > 0) mayAdd[kind].count(identity.uid, Math.max(least, added));
  }
}

/** Waits if the user has drawn, or changed his streams, too much. */
export async function untilMayAdd(
  { service, connection: { identity } }: Caller,
  kind: "strokes" | "streams",
): Promise<void> {
  const wait = identity ? service.mayAdd[kind].wait(identity.uid) : 0;
  if (wait > 0) await new Promise<void>((resolve) => service.timers.after(wait / 1000, resolve));
}

/** What a stream that starts or changes counts besides: the pages of all others then draw the members anew. */
const streamNews = 20_000;

/** The media methods. Their events are in no log, so they are counted here. */
export function countedMedia(methods: Methods): Methods {
  const count =
    (name: string, method: Method): Method =>
    async (args, caller) => {
      await untilMayAdd(caller, "streams");
      const { service, connection } = caller;
      const add = (size: number) => connection.identity && service.mayAdd.streams.count(connection.identity.uid, size);
      // A long call waits in memory for its receiver, or for the media server.
      add(Math.max(smallestCall, JSON.stringify(args).length));
      const answer = await method(args, caller);
      if (["join", "state"].includes(name) && isValueMap(answer) && answer.code === 0) add(streamNews);
      return answer;
    };
  return Object.fromEntries(Object.entries(methods).map(([name, method]) => [name, count(name, method)]));
}
