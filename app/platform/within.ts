import { PlatformError } from "./channels/Host";

/** Rejects if the work takes longer than `patience` milliseconds. The work itself goes on. */
export async function within<Result>(patience: number, work: Promise<Result>): Promise<Result> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const end = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new PlatformError("late", `Nothing came within ${patience} ms`)), patience);
  });
  return Promise.race([work, end]).finally(() => clearTimeout(timer));
}
