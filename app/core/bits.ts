/** Rights, roles and requests are sent as bit fields. */

export function hasBits(word: number, bits: number): boolean {
  return (word & bits) === bits;
}

export function withBits(word: number, bits: number, on = true): number {
  return on ? word | bits : word & ~bits;
}
