import type { ViewRequest } from "../app/platform/channels/Host";
import type { Value, ValueMap } from "../protocol/values";

/**
 * The host's answers on one channel, by method. Methods that stand together share a closure or a class. An argument
 * that is no map arrives as `value`.
 */
export type ChannelSide = Readonly<Record<string, (args: ValueMap) => Value | Promise<Value>>>;

/** Fills the box of one kind of view; the answer empties it again. */
export type ViewFiller = (view: ViewRequest) => () => void;
