/** Runs once, and all calls share the result. After a failure, the next call retries. */
export function once<Result>(run: () => Promise<Result>): () => Promise<Result> {
  let known: Promise<Result> | undefined;
  return () => {
    known ??= run().catch((error) => {
      known = undefined;
      throw error;
    });
    return known;
  };
}

/** The same for each name. */
export function onceEach(run: (name: string) => Promise<void>): (name: string) => Promise<void> {
  const runs = new Map<string, () => Promise<void>>();
  return (name) => {
    const known = runs.get(name) ?? once(() => run(name));
    runs.set(name, known);
    return known();
  };
}
