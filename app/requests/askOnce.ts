import { getLocale } from "../core/texts/KVLocale";

interface Answer {
  rescode: number;
  description: string;
}

/**
 * For what a page needs once: whoever calls while it is asked for waits for the same answer, and only a failure is
 * followed by another question. Gives the failure's text for the user.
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
