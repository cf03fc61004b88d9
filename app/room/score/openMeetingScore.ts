import { openWebPage } from "../../components/web/KVWebView";
import type { CoreDataModel } from "../../components/web/pageMessages";
import { mayAct } from "../../core/ClickUtil";
import { KVConfig } from "../../core/KVConfig";
import { meetingRoomManager } from "../../core/KVMeetingRoomManager";
import { unawaited } from "../../core/log/KVLogger";
import { sendFeedback } from "../../core/reports/sendFeedback";
import { signedIn } from "../../core/signedIn";

/** How long the form's thanks can be read, in milliseconds. */
const thanks = 2000;

/** Asks how a meeting was, unless the user is in the next one or has signed out by now. */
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

/** With the logs, which tell what went wrong. */
async function send(score: CoreDataModel): Promise<void> {
  const facts = Object.entries(score).map(([name, value]) => `${name}: ${value ?? null}`);
  await sendFeedback({ comment: `{${facts.join(", ")}}`, contact: "" });
}
