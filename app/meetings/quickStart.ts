import { maskedText } from "../../protocol/maskedText";
import { ClickUtil } from "../core/ClickUtil";
import { KVToast } from "../core/KVToast";
import { KVLogger } from "../core/log/KVLogger";
import { loadDoor } from "../core/navigation/doors";
import { OneAtATime } from "../core/OneAtATime";
import { NetUtil } from "../core/phone/NetUtil";
import { KVIndexReport } from "../core/reports/KVIndexReport";
import { signedIn } from "../core/signedIn";
import { getLocale } from "../core/texts/KVLocale";
import { SDKInitialize } from "../session/SDKInitialize";
import { enterMeeting } from "./join/joinMeeting";
import { KVMeetingPBModel } from "./KVMeetingPBModel";

const starting = new OneAtATime();

/** Starts a new meeting at once and joins it. */
export async function quickStart(): Promise<void> {
  if (!NetUtil.hasNetwork()) {
    KVToast.show(getLocale("Sign_bad_network"));
    KVIndexReport.reportQuickStartResult({ isSuccess: false, resCode: -4 });
    return;
  }
  if (ClickUtil.isFastClick("key_quick_start")) return;
  void loadDoor("meetingRoom");
  await starting.run(() => KVToast.whileWaiting(start()));
}

async function start(): Promise<void> {
  await SDKInitialize.settled();
  if (signedIn.uid === "0") {
    KVToast.show(getLocale("User_not_login"));
    return;
  }
  const answer = await KVMeetingPBModel.reqMeetingJumpStart();
  const failed = getLocale("Quick_start_fail");
  if (!answer) {
    KVToast.show(failed);
    return;
  }
  KVLogger.logInfo(`reqMeetingJumpStart res : ${maskedText(answer)}`);
  const { rescode, description, meetingid, roomid, channelid, memberStatus } = answer;
  if (rescode !== 0) {
    KVToast.show(`${failed},${description}`);
    KVIndexReport.reportQuickStartResult({ isSuccess: false, resCode: rescode });
    return;
  }
  const refusal = await enterMeeting({
    meetingId: meetingid,
    roomId: roomid,
    channelId: channelid,
    selfStatus: memberStatus,
    source: "fromQuickStart",
  });
  if (refusal) KVToast.show(refusal);
  KVIndexReport.reportQuickStartResult({ isSuccess: true, resCode: 0 });
}
