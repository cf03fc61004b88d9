import type { Service } from "../calls/Service";
import { inviteesOf } from "../store/invitations";

/**
 * Makes the open pages of these users load their lists again. Pages in a meeting do so when it ends. Many users are told
 * one after another: the lists of all colleagues at once would halt the service.
 */
export function refreshLists({ connections, mayRefresh, timers }: Service, uids: readonly string[]): void {
  const { user, all, waiting } = mayRefresh;
  const present = new Set([...connections].map(({ identity }) => (identity?.guest ? undefined : identity?.uid)));
  // Who waits already will see this change, too. Otherwise one colleague could keep everybody waiting for minutes.
  for (const uid of uids.filter((uid) => present.has(uid) && !waiting.has(uid) && user.take(uid))) {
    waiting.add(uid);
    const tell = () => {
      waiting.delete(uid);
      for (const page of connections)
        if (page.identity?.uid === uid)
          page.send({ ch: "portix_acctra.event", d: { broadcastName: "refreshMeetings" } });
    };
    const wait = all.wait("");
    all.count("");
    if (wait > 0) timers.after(wait / 1000, tell);
    else tell();
  }
}

/** The same for all who are invited to a meeting. */
export function refreshInvitees(service: Service, number: string): void {
  refreshLists(
    service,
    inviteesOf(service.store, number).map(({ uid }) => uid),
  );
}
