import { isValueMap } from "./values";

/** What a chat line travels as, within the content of a chat message. */
export const KVMessageContentManager = {
  packageContent: (message: string): string => JSON.stringify({ source: "client", type: "ClientChatMessage", message }),

  /** The text of a line, or nothing if the content holds none. The parser's own error would quote it. */
  parseContent(content: string): string | undefined {
    try {
      const parsed: unknown = JSON.parse(content);
      const { message } = isValueMap(parsed) ? parsed : {};
      return typeof message === "string" && message.trim() ? message : undefined;
    } catch {
      return undefined;
    }
  },
};
