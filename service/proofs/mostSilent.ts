/** Whoever has not been heard for the longest time. Where all places are taken, he gives his to a newcomer. */
export function mostSilent<Present extends { readonly heard: number }>(all: readonly Present[]): Present | undefined {
  return all.reduce<Present | undefined>(
    (silent, one) => (silent && silent.heard <= one.heard ? silent : one),
    undefined,
  );
}
