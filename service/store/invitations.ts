import type { CompanyMember } from "./companies";
import type { Store } from "./Store";

/** Invites members of an address book. Who is invited already stays so. */
export function invite(store: Store, meeting: string, members: Pick<CompanyMember, "memberId" | "uid">[]): void {
  for (const { memberId, uid } of members) {
    store.run("INSERT OR IGNORE INTO invitations (meeting, memberId, uid) VALUES (?, ?, ?)", meeting, memberId, uid);
  }
}

/** As they stand in the address book now, in the order in which they were invited. */
export function inviteesOf(store: Store, meeting: string): CompanyMember[] {
  return store.rows<CompanyMember>(
    "SELECT m.* FROM invitations i JOIN companyMembers m USING (memberId) WHERE i.meeting = ? ORDER BY i.rowid",
    meeting,
  );
}

export function isInvited(store: Store, meeting: string, uid: string): boolean {
  return store.row("SELECT uid FROM invitations WHERE meeting = ? AND uid = ?", meeting, uid) !== undefined;
}
