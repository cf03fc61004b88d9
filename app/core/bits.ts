/** Rights, roles and requests travel as numbers whose bits each mean one thing. */

export function hasBits(word: number, bits: number): boolean {
  return (word & bits) === bits;
}

export function withBits(word: number, bits: number, on = true): number {
  return on ? word | bits : word & ~bits;
}
