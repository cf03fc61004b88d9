import { getLocale } from "../core/texts/KVLocale";

interface Answer {
  rescode: number;
  description: string;
}

/**
 * For data that a page needs only once. Parallel calls share one request, and a success is cached. After a failure, the
 * next call asks again. Resolves to the failure's text for the user.
 */
export function askOnce<Given extends Answer>(
  ask: () => Promise<Given | undefined>,
  keep: (answer: Given) => void,
): () => Promise<string | undefined> {
  let isKept = false;
  let asking: Promise<string | undefined> | undefined;
  const run = async () => {
    const answer = await ask();
    if (answer?.rescode !== 0) return answer?.description || getLocale("Sign_bad_network");
    keep(answer);
    isKept = true;
    return undefined;
  };
  return () => {
    asking ??= run().finally(() => {
      if (!isKept) asking = undefined;
    });
    return asking;
  };
}
