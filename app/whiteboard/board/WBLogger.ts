import { KVLogger } from "../../core/log/KVLogger";

/** The whiteboard's log. Never log what members write. */
export const WBLogger = {
  log: (text: string) => KVLogger.logInfo(text, "TWhiteBoard"),
};
