import { KVLogger } from "../../core/log/KVLogger";

/** What the whiteboard writes into the log. People's words never belong there. */
export const WBLogger = {
  log: (text: string) => KVLogger.logInfo(text, "TWhiteBoard"),
};
