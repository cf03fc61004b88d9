import { openWebPage } from "../../components/web/KVWebView";
import type { CoreDataModel } from "../../components/web/pageMessages";
import { mayAct } from "../../core/ClickUtil";
import { KVConfig } from "../../core/KVConfig";
import { meetingRoomManager } from "../../core/KVMeetingRoomManager";
import { unawaited } from "../../core/log/KVLogger";
import { sendFeedback } from "../../core/reports/sendFeedback";
import { signedIn } from "../../core/signedIn";

/** How long the form's thank-you text is shown, in milliseconds. */
const thanks = 2000;

/** Asks the user to rate a meeting, unless he is already in the next one or has signed out. */
export function openMeetingScore({ meetingId }: { meetingId: string }): undefined {
  if (signedIn.uid === "0" || signedIn.isAnonymous || meetingRoomManager.inMeeting) return;
  const page = openWebPage({
    url: `${KVConfig.getReportMeetingCoreUrl()}${KVConfig.languageParam()}`,
    liveId: meetingId,
    reportLiveCoreBack(score) {
      if (mayAct({ offline: "Internet_is_not_work" })) unawaited(send(score), "MeetingScore");
    },
    endPageCallBack: () => void setTimeout(() => page.remove(), thanks),
  });
}

/** Sent as feedback, which includes the logs: they show what went wrong. */
async function send(score: CoreDataModel): Promise<void> {
  const facts = Object.entries(score).map(([name, value]) => `${name}: ${value ?? null}`);
  await sendFeedback({ comment: `{${facts.join(", ")}}`, contact: "" });
}
