import { profile } from "./address";

/**
 * The browser ends a lock with its tab, whatever becomes of that. Pages without encryption have none, and where people let
 * sites keep nothing each is refused: then no tab knows of the others.
 */
const prefix = `open meeting of ${profile}: `;

/** Lets the other tabs of this profile know that the meeting is open here. The answer ends it. */
export function showOpenMeeting(meetingId: string): () => void {
  let close = () => {};
  const closed = new Promise<void>((resolve) => {
    close = resolve;
  });
  navigator.locks?.request(prefix + meetingId, { mode: "shared" }, () => closed).catch(() => {});
  return close;
}

/** The meetings that are open in any tab of this profile. */
export async function openMeetings(): Promise<string[]> {
  const { held = [] } = (await navigator.locks?.query().catch(() => undefined)) ?? {};
  return held.flatMap(({ name = "" }) => (name.startsWith(prefix) ? [name.slice(prefix.length)] : []));
}
