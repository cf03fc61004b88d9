import type { BrowserClient, Scope } from "@sentry/browser";
import { Portixlogger } from "../Portixlogger";

interface Reporter {
  /** Where reports are sent. If it is empty, none are sent. */
  dsn: string;
  platform?: string;
  release?: string;
}

const tag = "SentryPlugin";
const longestSending = 10_000;

let settings: Reporter | undefined;
let client: Promise<{ client: BrowserClient; scope: Scope }> | undefined;

/** Sends the app's uncaught errors to the service that collects them. */
export const SentryPlugin = {
  /** Only the first call counts. */
  init(given: Reporter): void {
    settings ??= given;
  },

  /** Answers whether the service took the report. Never rejects: that error would be reported in turn. */
  async reportError(error: unknown): Promise<boolean> {
    if (!settings?.dsn) return false;
    try {
      client ??= load(settings);
      const id = await send(await client, error);
      Portixlogger.info(tag, id ? `Success! Event ID: ${id}` : "The report was not taken");
      return id !== undefined;
    } catch (failure) {
      // The next error tries again: the network may be back by then.
      client = undefined;
      Portixlogger.error(tag, "The report failed:", failure);
      return false;
    }
  },
};

/** Loads the library at the first error. */
async function load({ dsn, platform = "", release }: Reporter) {
  const { BrowserClient, defaultStackParser, makeFetchTransport, Scope } = await import("@sentry/browser");
  const client = new BrowserClient({
    dsn,
    ...(release !== undefined && { release }),
    transport: makeFetchTransport,
    stackParser: defaultStackParser,
    integrations: [],
  });
  const scope = new Scope();
  scope.setClient(client);
  scope.setTags({ platform });
  client.init();
  return { client, scope };
}

/** The id under which the service took the report, if it did. */
async function send({ client, scope }: { client: BrowserClient; scope: Scope }, error: unknown) {
  let isTaken = false;
  scope.setLevel(String(error).includes("Error") ? "fatal" : "error");
  const stopHearing = client.on("afterSendEvent", (event, { statusCode = 0 }) => {
    if (event.event_id === id) isTaken = statusCode >= 200 && statusCode < 300;
  });
  const id = client.captureException(error, {}, scope);
  await client.flush(longestSending);
  stopHearing();
  return isTaken ? id : undefined;
}
