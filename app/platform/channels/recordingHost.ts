import type { Value } from "../../../protocol/values";
import { delivered } from "./channels";
import { type AppSide, type Host, MissingMethodError, PlatformError } from "./Host";

type Answer = unknown | ((args: Value) => unknown);
type Call = { channel: string; method: string; args: Value };

export interface RecordingHost extends Host {
  /** Every call of the app, in order. */
  readonly calls: Call[];
  /** The views that exist now, by id. */
  readonly views: Map<number, string>;
  emit(channel: string, event: unknown): void;
  emitError(channel: string, error: PlatformError): void;
  callApp(channel: string, method: string, args?: unknown): Promise<Value>;
  /** Resolves when no call or event is pending. */
  settle(): Promise<void>;
}

/**
 * A host for tests. An answer is a value, a function of the arguments, or an error to reject with. A method without an
 * answer is missing, so a test notices calls that it did not expect.
 */
export function recordingHost(answers: Record<string, Record<string, Answer>> = {}): RecordingHost {
  let app: AppSide | undefined;
  const calls: Call[] = [];
  const views = new Map<number, string>();
  const appSide = (): AppSide => {
    if (!app) throw new Error("Connect this host first");
    return app;
  };
  return {
    calls,
    views,
    connected(side) {
      app = side;
    },
    invoke(channel, method, args) {
      calls.push({ channel, method, args });
      const ofChannel = answers[channel];
      if (!ofChannel || !Object.hasOwn(ofChannel, method)) throw new MissingMethodError(channel, method);
      const answer = ofChannel[method];
      const reply = typeof answer === "function" ? answer(args) : answer;
      if (reply instanceof Error)
        throw reply instanceof PlatformError ? reply : new PlatformError("error", reply.message);
      return reply as Value;
    },
    fillView({ type, id }) {
      views.set(id, type);
      return () => views.delete(id);
    },
    emit: (channel, event) => appSide().emit(channel, event),
    emitError: (channel, error) => appSide().emitError(channel, error),
    callApp: (channel, method, args) => appSide().invoke(channel, method, args),
    async settle() {
      // Twice, because a delivered event may start calls of its own.
      await delivered();
      await delivered();
    },
  };
}
