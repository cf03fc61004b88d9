import type { Value, ValueMap } from "../../../protocol/values";

/** What stands behind the app's channels. In a browser that is `host/`, in tests a recording fake. */
export interface Host {
  /** Called once, before anything else. The host reaches the app through `app`. */
  connected(app: AppSide): void;
  /** Answers a call of the app. Throws `MissingMethodError` for what it does not know. */
  invoke(channel: string, method: string, args: Value): Value | Promise<Value>;
  /** The app begins to listen to an event channel, or stops. */
  listen?(channel: string, argument: Value): void;
  cancel?(channel: string): void;
  /** Fills the box of a view. The returned function empties it. */
  fillView(view: ViewRequest): () => void;
}

export interface ViewRequest {
  type: string;
  id: number;
  box: HTMLElement;
  params: ValueMap;
}

/** What the host can call. Each call reaches the app later, in a task of its own and in order. */
export interface AppSide {
  emit(channel: string, event: unknown): void;
  emitError(channel: string, error: PlatformError): void;
  invoke(channel: string, method: string, args?: unknown): Promise<Value>;
}

/** A call that failed on the other side. */
export class PlatformError extends Error {
  override name = "PlatformError";

  constructor(
    readonly code: string,
    message: string,
    readonly details: Value = null,
  ) {
    super(message);
  }
}

export class MissingMethodError extends Error {
  override name = "MissingMethodError";

  constructor(channel: string, method: string) {
    super(`No method "${method}" on the channel "${channel}"`);
  }
}
