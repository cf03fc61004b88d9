import { isValueMap } from "./values";

/** The JSON form of a chat line, inside the content of a chat message. */
export const KVMessageContentManager = {
  packageContent: (message: string): string => JSON.stringify({ source: "client", type: "ClientChatMessage", message }),

  /** The text of a line, or `undefined`. Does not throw: the error of `JSON.parse` would quote the text. */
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
