type Kind = "audio" | "video";

/** A voice or a picture of a connection down. Whose it carries can change at any time, and the browser is not asked. */
export interface Place {
  readonly kind: Kind;
  /** Whose it is to carry. */
  feed: string | undefined;
  /** Whose it carries. */
  carried: string | undefined;
  /** The server passes on the smaller one of the two pictures. */
  isSmall: boolean;
}

/** So many more of a kind whenever all are taken. */
const atOnce = 8;

export function newPlaces(kind: Kind): Place[] {
  return Array.from({ length: atOnce }, () => ({ kind, feed: undefined, carried: undefined, isSmall: false }));
}

/**
 * Gives a place to everybody who is wanted and has none. A voice that is no longer wanted sends nothing, so it keeps its
 * place until somebody else needs it, and is heard at once when it comes back.
 */
export function fillPlaces(places: Place[], wanted: Readonly<Record<Kind, ReadonlySet<string>>>): void {
  for (const kind of ["video", "audio"] as const) {
    const missing = new Set(wanted[kind]);
    const idle = places.filter((place) => place.kind === kind && !missing.delete(place.feed ?? ""));
    idle.sort((a, b) => Number(a.feed !== undefined) - Number(b.feed !== undefined));
    for (const feed of missing) {
      if (idle.length === 0) {
        idle.push(...newPlaces(kind));
        places.push(...idle);
      }
      (idle.shift() as Place).feed = feed;
    }
    if (kind === "video") for (const place of idle) place.feed = undefined;
  }
}
