/** A member's shared screen is a stream of its own: its id is the member's uid with this bit set. */
const screenBit = 2n ** 35n;

export function screenUid(uid: string): string {
  return String(BigInt(uid) | screenBit);
}

export function isScreenUid(uid: string): boolean {
  return (BigInt(uid) & screenBit) !== 0n;
}

/** The uid of the stream's owner. */
export function realUid(uid: string): string {
  return String(BigInt(uid) & ~screenBit);
}
