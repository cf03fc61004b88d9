/** Does something once for each name. Whoever asks meanwhile waits for the same; after a failure the next call tries again. */
export function onceEach(run: (name: string) => Promise<void>): (name: string) => Promise<void> {
  const runs = new Map<string, Promise<void>>();
  return (name) => {
    const known = runs.get(name);
    if (known) return known;
    const begun = run(name).catch((error) => {
      runs.delete(name);
      throw error;
    });
    runs.set(name, begun);
    return begun;
  };
}
