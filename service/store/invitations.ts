import type { CompanyMember } from "./companies";
import type { Store } from "./Store";

/** Invites members of an address book. Returns the uids of those who were not invited already. */
export function invite(store: Store, meeting: string, members: Pick<CompanyMember, "memberId" | "uid">[]): string[] {
  const added = store.rows<{ uid: string }>(
    `INSERT OR IGNORE INTO invitations (meeting, memberId, uid)
     SELECT ?, value ->> 'memberId', value ->> 'uid' FROM json_each(?) RETURNING uid`,
    meeting,
    JSON.stringify(members.map(({ memberId, uid }) => ({ memberId, uid }))),
  );
  return added.map(({ uid }) => uid);
}

/** Invites an account, with its entry in an address book if it has one. */
export function inviteAccount(store: Store, meeting: string, uid: string): void {
  const member = store.row<{ memberId: string }>("SELECT memberId FROM companyMembers WHERE uid = ?", uid);
  invite(store, meeting, [{ memberId: member?.memberId ?? "0", uid }]);
}

/** The invitees, as the address book has them now, in the order of their invitations. */
export function inviteesOf(store: Store, meeting: string): CompanyMember[] {
  return store.rows<CompanyMember>(
    `SELECT i.memberId, coalesce(m.comId, '0') comId, i.uid, coalesce(m.name, a.nick, '') name, coalesce(m.mobile, '') mobile,
       coalesce(m.email, '') email, coalesce(m.image, a.images, '') image
     FROM invitations i LEFT JOIN companyMembers m USING (memberId) LEFT JOIN accounts a ON a.uid = i.uid
     WHERE i.meeting = ? ORDER BY i.rowid`,
    meeting,
  );
}

/**
 * An invitation would let a removed user in later, without the password. Keeps its `memberId`, so that `inviteAgain` can
 * restore it, also if he is let in and removed once more.
 */
export function uninvite(store: Store, meeting: string, uid: string): void {
  store.together(() => {
    const ended = store.row<{ memberId: string }>(
      "DELETE FROM invitations WHERE meeting = ? AND uid = ? RETURNING memberId",
      meeting,
      uid,
    );
    store.run(
      `INSERT INTO uninvited (meeting, uid, memberId) SELECT ?, uid, ? FROM accounts WHERE uid = ?
       ON CONFLICT DO UPDATE SET memberId = max(memberId, excluded.memberId)`,
      meeting,
      ended?.memberId ?? "",
      uid,
    );
  });
}

/** Invites those whom the host has removed to the next dates of a repeating meeting, unless they have left the company. */
export function inviteAgain(store: Store, meeting: string): void {
  store.run(
    `INSERT OR IGNORE INTO invitations (meeting, memberId, uid)
     SELECT meeting, memberId, coalesce(m.uid, u.uid) FROM uninvited u LEFT JOIN companyMembers m USING (memberId)
     WHERE meeting = ? AND (memberId = '0' OR m.uid IS NOT NULL)`,
    meeting,
  );
  store.run("UPDATE uninvited SET memberId = '' WHERE meeting = ?", meeting);
}

/** The users who were ever removed from a meeting. */
export function uninvitedFrom(store: Store, meeting: string): Set<string> {
  return new Set(
    store.rows<{ uid: string }>("SELECT uid FROM uninvited WHERE meeting = ?", meeting).map(({ uid }) => uid),
  );
}

export function isInvited(store: Store, meeting: string, uid: string): boolean {
  return store.row("SELECT uid FROM invitations WHERE meeting = ? AND uid = ?", meeting, uid) !== undefined;
}
