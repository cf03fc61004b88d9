/** The one that has been silent longest. When all places are taken, a newcomer gets its place. */
export function mostSilent<Present extends { readonly heard: number }>(all: readonly Present[]): Present | undefined {
  return all.reduce<Present | undefined>(
    (silent, one) => (silent && silent.heard <= one.heard ? silent : one),
    undefined,
  );
}
