/** A member's shared screen is a second stream of his, under his uid with this bit set. */
const screenBit = 2n ** 35n;

export function screenUid(uid: string): string {
  return String(BigInt(uid) | screenBit);
}

export function isScreenUid(uid: string): boolean {
  return (BigInt(uid) & screenBit) !== 0n;
}

/** Whose stream it is. */
export function realUid(uid: string): string {
  return String(BigInt(uid) & ~screenBit);
}
