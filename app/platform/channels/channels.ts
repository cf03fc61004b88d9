import { copyValue, type Value } from "../../../protocol/values";
import { type AppSide, type Host, MissingMethodError, PlatformError, type ViewRequest } from "./Host";
import { TaskQueue } from "./TaskQueue";

type CallHandler = (method: string, args: Value) => unknown;
type Listener = { onEvent: (event: Value) => void; onError: (error: PlatformError) => void };

/** One host and everything that the app has signed up with it. */
class Connection implements AppSide {
  readonly handlers = new Map<string, CallHandler>();
  readonly listeners = new Map<string, Listener>();
  viewsSoFar = 0;

  constructor(readonly host: Host) {}

  emit(channel: string, event: unknown): void {
    let copy: Value;
    try {
      copy = copyValue(event, "event");
    } catch (error) {
      console.error(`The host sent an event on "${channel}" that cannot travel:`, error);
      return;
    }
    toApp.add(() => this.listeners.get(channel)?.onEvent(copy));
  }

  emitError(channel: string, error: PlatformError): void {
    toApp.add(() => this.listeners.get(channel)?.onError(error));
  }

  invoke(channel: string, method: string, args?: unknown): Promise<Value> {
    return new Promise((resolve, reject) => {
      const copy = copyValue(args, "arguments");
      toApp.add(() => {
        const handler = this.handlers.get(channel);
        if (!handler) throw new MissingMethodError(channel, method);
        Promise.resolve(handler(method, copy))
          .then((reply) => resolve(copyValue(reply, "reply")))
          .catch(reject);
      }, reject);
    });
  }
}

const toApp = new TaskQueue();
let connection: Connection | undefined;

/** Connects the app to its host before any other app code runs. Drops the handlers of an earlier host. */
export function connectHost(host: Host): void {
  connection = new Connection(host);
  host.connected(connection);
}

/** Resolves when everything that the host has sent so far has reached the app. */
export function delivered(): Promise<void> {
  return toApp.idle();
}

function connected(): Connection {
  if (!connection) throw new Error("No host is connected yet");
  return connection;
}

export interface MethodChannel {
  /** Calls reach the host in order, after the caller's synchronous code. */
  invoke(method: string, args?: unknown): Promise<Value>;
  /** Answers the calls of the host. The last handler wins. */
  onCall(handler: CallHandler): void;
}

export function methodChannel(name: string): MethodChannel {
  return {
    async invoke(method, args) {
      const copy = copyValue(args, "arguments");
      const { host } = connected();
      await null;
      return new Promise((resolve, reject) => {
        const fail = (error: unknown) => toApp.add(() => reject(readableError(error, name, method)));
        try {
          const answer = host.invoke(name, method, copy);
          Promise.resolve(answer)
            .then((reply) => {
              const copied = copyValue(reply, "reply");
              toApp.add(() => resolve(copied));
            })
            .catch(fail);
        } catch (error) {
          fail(error);
        }
      });
    },
    onCall(handler) {
      connected().handlers.set(name, handler);
    },
  };
}

/** The caller handles errors that the host throws on purpose. Any other is a bug, so it is logged here in full. */
function readableError(error: unknown, channel: string, method: string): Error {
  if (error instanceof MissingMethodError || error instanceof PlatformError) return error;
  console.error(`The host failed in "${method}" of "${channel}":`, error);
  return new PlatformError("error", error instanceof Error ? error.message : String(error));
}

interface EventChannel {
  /** Starts the events. A second listener replaces the first. The returned function stops them. */
  listen(argument: unknown, onEvent: (event: Value) => void, onError?: (error: PlatformError) => void): () => void;
}

export function eventChannel(name: string): EventChannel {
  return {
    listen(argument, onEvent, onError = (error) => console.error(`Error on the channel "${name}":`, error)) {
      const { host, listeners } = connected();
      const listener = { onEvent, onError };
      listeners.set(name, listener);
      host.listen?.(name, copyValue(argument, "argument"));
      return () => {
        if (listeners.get(name) !== listener) return;
        listeners.delete(name);
        host.cancel?.(name);
      };
    },
  };
}

/**
 * Asks the host to fill a box, in a later task and only if the box still exists: React mounts twice in development. The
 * returned function removes the view.
 */
export function openView(view: Omit<ViewRequest, "id">, onCreated: (id: number) => void): () => void {
  const current = connected();
  let gone = false;
  let empty: (() => void) | undefined;
  toApp.add(() => {
    if (gone) return;
    current.viewsSoFar += 1;
    const id = current.viewsSoFar;
    empty = current.host.fillView({ ...view, id });
    onCreated(id);
  });
  return () => {
    gone = true;
    empty?.();
  };
}
