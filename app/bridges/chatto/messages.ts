import type { ValueMap } from "../../../protocol/values";
import { Portixlogger } from "../Portixlogger";
import { id } from "../wire/kinds";
import { asBytes, asId, asMap, asNumber, asText, memberOf, type Reader, recordOf } from "../wire/readers";

/** A sender, a receiver or a conversation. */
export interface Identity {
  /** "User", "ChatRoom", "Group" or an app's own kind of conversation. */
  type: string;
  id: string;
}

export enum MessageState {
  Init = 0,
  Preparing = 1,
  Delivering = 2,
  Archived = 3,
  Failed = 4,
  Revoked = 5,
}

export enum ContentType {
  Text = 0,
  Image = 1,
  Audio = 3,
  Video = 4,
  Signal = 5,
  /** An app's own contents: their numbers on the channel, here in `type`, are all higher. */
  App = 10000,
}

const asIdentity: Reader<Identity> = (value) => {
  const { type, id } = asMap(value);
  return { type: typeof type === "string" ? type : "", id: asId(id) };
};

/** The address of a page or a file; a path alone is that of a file on this device. */
const asAddress: Reader<string> = (value) => {
  const address = asText(value);
  return address.startsWith("/") ? `file://${address}` : address;
};

const picture = { URL: asAddress, width: asNumber, height: asNumber };
const contents = {
  [ContentType.Text]: recordOf({ text: asText }),
  [ContentType.Image]: recordOf({ ...picture, thumbnailURL: asAddress }),
  [ContentType.Audio]: recordOf({ URL: asAddress, duration: asNumber }),
  [ContentType.Video]: recordOf({
    ...picture,
    duration: asNumber,
    fileSize: asNumber,
    coverURL: asAddress,
    coverThumbnailURL: asAddress,
    coverWidth: asNumber,
    coverHeight: asNumber,
  }),
  /** With a `user`, only that user gets it. */
  [ContentType.Signal]: recordOf({ user: asIdentity, content: asText }),
};
const asAppContent = recordOf({ data: asBytes });

/** Fields that are received, but never sent. */
const onlyReceived: Partial<Record<ContentType, readonly string[]>> = {
  [ContentType.Image]: ["width", "height", "thumbnailURL"],
  [ContentType.Video]: ["width"],
};

type Known = keyof typeof contents;
type KnownContent = { [Type in Known]: { dataType: Type } & ReturnType<(typeof contents)[Type]> }[Known];
type AppContent = { dataType: ContentType.App; type: number } & ReturnType<typeof asAppContent>;
export type Content = KnownContent | AppContent;

/** A content of an unknown kind is left out; its message still arrives. */
const asContent: Reader<Content | undefined> = (value) => {
  const map = asMap(value);
  const type = asNumber(map.dataType);
  if (type > ContentType.App) return { dataType: ContentType.App, type, ...asAppContent(map) };
  if (type in contents) return { dataType: type, ...contents[type as Known](map) } as KnownContent;
  Portixlogger.error("PortixChattoVund", "消息解析失败 -1：未知类型", type);
  return undefined;
};

export const asMessage = recordOf({
  uuid: asText,
  sender: asIdentity,
  receiver: asIdentity,
  pushContent: recordOf({ title: asText, content: asText, payload: asBytes, iconUrl: asText }),
  /** In milliseconds. */
  timestamp: asNumber,
  state: (value) => memberOf(MessageState, value) ?? MessageState.Init,
  appExtra: asText,
  chatContent: asContent,
  error: recordOf({ code: asNumber, desc: asText, extra: (value) => value }),
  /** The conversation that the message belongs to. */
  target: asIdentity,
});

export type Message = ReturnType<typeof asMessage>;

export const identityToSend = (identity: Identity): ValueMap => ({ type: identity.type, id: id(identity.id) });

export function contentToSend(content: Content): ValueMap {
  if (content.dataType === ContentType.App) return { dataType: content.type, data: content.data ?? null };
  const left = onlyReceived[content.dataType] ?? [];
  const fields = Object.entries(content).filter(([name, value]) => value !== undefined && !left.includes(name));
  const user = content.dataType === ContentType.Signal && content.user && { user: identityToSend(content.user) };
  return { ...Object.fromEntries(fields), ...user };
}
