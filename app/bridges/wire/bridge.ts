import type { Value } from "../../../protocol/values";
import { methodChannel } from "../../platform/channels/channels";
import { Portixlogger } from "../Portixlogger";
import type { Reader } from "./readers";

/** Converts an argument from what the caller gives to what is sent. `undefined` is not sent. */
interface Kind {
  (value: never): Value | undefined;
  /** The text for the log, if the sent value alone is not clear. */
  inLog?: (sent: Value) => string;
}
type Kinds = Record<string, Kind>;

/** One operation: a row in the table of its bridge. */
interface Operation {
  /** The name on the channel, if it differs. */
  method?: string;
  args?: Kinds;
  reply: Reader<unknown>;
  /** The line for the log, with arguments in braces: "joinRoom uid: {uid}". Other arguments are not logged. */
  log?: string;
  /** Whether this phone supports it. If not, nothing is sent, and `elsewhere` is the reply. */
  only?: () => boolean;
  elsewhere?: Value;
}

type OptionalNames<K extends Kinds> = {
  [Name in keyof K]: undefined extends Parameters<K[Name]>[0] ? Name : never;
}[keyof K];

type Given<K extends Kinds> = { [Name in Exclude<keyof K, OptionalNames<K>>]: Parameters<K[Name]>[0] } & {
  [Name in OptionalNames<K>]?: Parameters<K[Name]>[0];
};

type Call<O extends Operation> = (
  ...given: O extends { args: infer K extends Kinds }
    ? Partial<Given<K>> extends Given<K>
      ? [Given<K>?]
      : [Given<K>]
    : []
) => Promise<ReturnType<O["reply"]>>;

/** Makes the operations of a table callable. Each sends its arguments by name and reads the reply. */
export function bridge<Table extends Record<string, Operation>>(
  { channel, tag = channel }: { channel: string; tag?: string },
  table: Table,
): { [Name in keyof Table]: Call<Table[Name]> } {
  const methods = methodChannel(channel);
  const calls = Object.entries(table).map(([name, operation]) => {
    const { method = name, args = {}, reply, log, only, elsewhere } = operation;
    const call = async (given: Record<string, unknown> = {}) => {
      if (only && !only()) return reply(elsewhere);
      try {
        const sent = toSend(args, given);
        if (log !== undefined) Portixlogger.info(tag, fill(log, args, sent));
        return reply(await methods.invoke(method, sent));
      } catch (error) {
        if (!reply.failed) throw error;
        Portixlogger.error(tag, `${name} failed:`, error);
        return reply.failed(error);
      }
    };
    return [name, call];
  });
  return Object.fromEntries(calls);
}

function toSend(kinds: Kinds, given: Record<string, unknown>): Record<string, Value> {
  const sent: Record<string, Value> = {};
  for (const [key, kind] of Object.entries(kinds)) {
    const value = kind(given[key] as never);
    if (value !== undefined) sent[key] = value;
  }
  return sent;
}

function fill(log: string, kinds: Kinds, sent: Record<string, Value>): string {
  return log.replace(/\{(\w+)\}/g, (_, key: string) => {
    const value = sent[key] ?? null;
    return kinds[key]?.inLog?.(value) ?? (typeof value === "string" ? value : JSON.stringify(value));
  });
}
