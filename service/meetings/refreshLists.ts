import type { Service } from "../calls/Service";
import { inviteesOf } from "../store/invitations";

/** Makes the open pages of these users load their lists again. Pages in a meeting do so when it ends. */
export function refreshLists({ connections, mayRefresh }: Service, uids: readonly string[]): void {
  const users = new Set(uids.filter((uid) => mayRefresh.take(uid)));
  for (const connection of connections) {
    const { identity } = connection;
    if (identity && !identity.guest && users.has(identity.uid))
      connection.send({ ch: "portix_acctra.event", d: { broadcastName: "refreshMeetings" } });
  }
}

/** The same for all who are invited to a meeting. */
export function refreshInvitees(service: Service, number: string): void {
  refreshLists(
    service,
    inviteesOf(service.store, number).map(({ uid }) => uid),
  );
}
