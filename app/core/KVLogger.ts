import { Portixlogger } from "../bridges/Portixlogger";

/** The app's log. Its files travel with feedback, so passwords, codes, tokens and chat texts stay out of it. */
export const KVLogger = {
  logInfo: (message: string, tag = "") => Portixlogger.info(tag, message),
  logError: (message: string, tag = "") => Portixlogger.error(tag, message),
  logDebug: (message: string, tag = "") => Portixlogger.debug(tag, message),
};
