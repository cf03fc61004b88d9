import type { OnlineUser } from "./OnlineUser";

/** For `sort`: compares by code units. */
export function compareTexts(a: string, b: string): number {
  return a < b ? -1 : Number(a > b);
}

/** For `sort`: compares ids as numbers. They are decimal texts. */
export function compareIds(a: string, b: string): number {
  return a.length - b.length || compareTexts(a, b);
}

/** By code units: "User12" comes before "User2". */
export function byName(members: Iterable<OnlineUser>): OnlineUser[] {
  return [...members].sort((a, b) => compareTexts(a.userName, b.userName));
}

/** The user himself first, then the host, members who may show video, members who may speak, and the rest. */
export function onlineOrder(named: readonly OnlineUser[]): OnlineUser[] {
  return inGroups(named, ({ isSelf, isHost, hasVideoAuth, hasAudioAuth }) =>
    isSelf ? 0 : isHost ? 1 : hasVideoAuth ? 2 : hasAudioAuth ? 3 : 4,
  );
}

/** Members who may speak: the user himself first, then the host (whatever his rights), then the others. */
export function speakingOrder(named: readonly OnlineUser[]): OnlineUser[] {
  return inGroups(
    named.filter(({ isSelf, isHost, hasAudioAuth }) => hasAudioAuth || (isHost && !isSelf)),
    ({ isSelf, isHost }) => (isSelf ? 0 : isHost ? 1 : 2),
  );
}

function inGroups(members: readonly OnlineUser[], groupOf: (member: OnlineUser) => number): OnlineUser[] {
  const groups: OnlineUser[][] = [];
  for (const member of members) {
    const group = groupOf(member);
    groups[group] ??= [];
    groups[group].push(member);
  }
  return groups.flat();
}
