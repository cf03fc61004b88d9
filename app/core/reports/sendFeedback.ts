import { Portixfeedback } from "../../bridges/feedback/Portixfeedback";
import { KVConfig } from "../KVConfig";
import { KVLogger } from "../log/KVLogger";
import { zipLogs } from "../log/zipLogs";
import { signedIn } from "../signedIn";
import { TallyoInit } from "./TallyoInit";

/**
 * Sends the user's feedback with the app's log, or without it if the log cannot be packed. Returns whether the service
 * accepted it.
 */
export async function sendFeedback({ comment, contact }: { comment: string; contact: string }): Promise<boolean> {
  const { uid } = signedIn;
  const filePath = await zipLogs().catch((error) => {
    KVLogger.logError(`feedback compress error:  ${error}`);
    return undefined;
  });
  const tdid = await TallyoInit.deviceID();
  const feedback = { appId: KVConfig.feedbackAppid, uid, comment, contact, tdid };
  return Portixfeedback.post(filePath === undefined ? feedback : { ...feedback, filePath });
}
