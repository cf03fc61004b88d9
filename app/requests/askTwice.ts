/** Retries once. A request fails if its connection breaks, but the next one waits for a new connection. */
export async function askTwice<Answer>(ask: () => Promise<Answer | undefined>): Promise<Answer | undefined> {
  return (await ask()) ?? ask();
}
