/** Rights, roles and requests are sent as bit fields. */

export function hasBits(flags: number, bits: number): boolean {
  return (flags & bits) === bits;
}

export function withBits(flags: number, bits: number, on = true): number {
  return on ? flags | bits : flags & ~bits;
}
