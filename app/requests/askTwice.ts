/** A question is lost with the connection that it travels on. The next one waits for a new connection. */
export async function askTwice<Answer>(ask: () => Promise<Answer | undefined>): Promise<Answer | undefined> {
  return (await ask()) ?? ask();
}
