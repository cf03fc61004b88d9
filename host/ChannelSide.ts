import type { ViewRequest } from "../app/platform/channels/Host";
import type { Value, ValueMap } from "../protocol/values";

/**
 * The host's methods for one channel. Related methods share a closure or a class. An argument that is not a map arrives
 * as `value`.
 */
export type ChannelSide = Readonly<Record<string, (args: ValueMap) => Value | Promise<Value>>>;

/** Draws one kind of view into its box. Returns a function that empties the box again. */
export type ViewFiller = (view: ViewRequest) => () => void;
