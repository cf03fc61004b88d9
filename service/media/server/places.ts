type Kind = "audio" | "video";

/** A slot for sound or picture in a connection down. Its sender can change at any time, without asking the browser. */
export interface Place {
  readonly kind: Kind;
  /** The member whose sound or picture it should carry. */
  feed: string | undefined;
  /** The member whose sound or picture it carries now. */
  carried: string | undefined;
  /** The server sends the smaller one of the two pictures. `undefined`: the server has to be told. */
  isSmall: boolean | undefined;
}

/** How many places are added when all of one kind are taken. */
const atOnce = 8;

export function newPlaces(kind: Kind): Place[] {
  return Array.from({ length: atOnce }, () => ({ kind, feed: undefined, carried: undefined, isSmall: false }));
}

/**
 * Gives a place to each wanted member who has none. A member who mutes himself keeps his place until another one needs
 * it, so he is heard at once when he speaks again.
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
