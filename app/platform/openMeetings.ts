import { profile } from "./address";

/**
 * The browser frees a lock when its tab closes or crashes. Pages without HTTPS have no locks, and browsers refuse them
 * where sites may store nothing: then no tab knows of the others.
 */
const prefix = `open meeting of ${profile}: `;

/** Lets the other tabs of this profile know that the meeting is open here, until the returned function is called. */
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
