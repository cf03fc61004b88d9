/** An error of one step must not stop the next, and must still reach the handler of uncaught errors. */
export function throwLater(error: unknown): void {
  queueMicrotask(() => {
    throw error;
  });
}
