import type { ValueMap } from "../../../protocol/values";
import { DeepLinkBloc } from "../../bridges/DeepLinkBloc";
import { id } from "../../bridges/wire/kinds";
import { isAndroid } from "../../platform/device/platformKind";
import { KVLogger } from "../log/KVLogger";
import { LocalStorage } from "../preferences/LocalStorage";
import { signedIn } from "../signedIn";

/** Loaded late, because the first page also reports events but needs no calendar code. */
const calendar = async () => (await import("../time/TimeUtil")).TimeUtil;

/** Sends an event to the install attribution, which only Android has. */
function report(eventName: string, eventValues: ValueMap = {}): void {
  if (isAndroid()) DeepLinkBloc.trackEvent({ eventName, eventValues: { uid: id(signedIn.uid), ...eventValues } });
}

const event = (name: string) => () => report(name);

export const KVAppsFlyerReporter = {
  report,
  reportStartMeetingClick: event("start_meeting_click"),
  reportJoinMeetingClick: event("join_meeting_click"),
  reportArrangeMeetingClick: event("arrange_meeting_click"),
  reportLoginClickT: event("login_click_t"),
  reportRegistrationSuccess: event("registration_success"),
  reportDownloadShareWechatClick: event("download_share_wechat_click"),
  reportDownloadShareQqClick: event("download_share_qq_click"),
  reportDownloadShareDingtalkClick: event("download_share_dingtalk_click"),
  reportDownloadInvitationClick: event("download_invitation_click"),

  /** Reports the very first sign-in, and the first one on each of the next five days. */
  async reportLoginSuccessT0T5(): Promise<void> {
    if (!isAndroid()) return;
    const { getCurrentTime, getDurationBetweenTwoTime } = await calendar();
    const today = getCurrentTime();
    const firstDay = await LocalStorage.get("login_success_t");
    const days = firstDay ? getDurationBetweenTwoTime(today, firstDay) : 0;
    const name = firstDay ? `login_success_t_${days}` : "login_success_t";
    if (firstDay && (days < 1 || days > 5 || (await LocalStorage.get(name)))) return;
    await LocalStorage.set(name, today);
    report(name);
  },
};

const dayKey = "duration_in_room_day";
const secondsKey = "duration_in_room_time";
const tickSeconds = 20;
/** Stored in place of the seconds once the day's event has been sent. */
const told = -100_000_000;

let timer: ReturnType<typeof setInterval> | undefined;

/** Adds up the time in all meetings of a day, and reports once when it reaches half an hour. */
export const KVAppsFlyerUtils = {
  startInRoomOver30MinTimer(): void {
    if (!isAndroid()) return;
    clearInterval(timer);
    timer = setInterval(
      () => countTime().catch((error) => KVLogger.logError(String(error), "KVAppsFlyerUtils")),
      tickSeconds * 1000,
    );
  },

  cancelInRoomOver30MinTimer(): void {
    clearInterval(timer);
  },
};

async function countTime(): Promise<void> {
  const today = (await calendar()).getCurrentTime();
  if ((await LocalStorage.get(dayKey)) !== today) {
    await LocalStorage.set(dayKey, today);
    await LocalStorage.setInt(secondsKey, 0);
    return;
  }
  const seconds = (await LocalStorage.getInt(secondsKey)) ?? 0;
  if (seconds === told) KVAppsFlyerUtils.cancelInRoomOver30MinTimer();
  else if (seconds < 30 * 60) await LocalStorage.setInt(secondsKey, seconds + tickSeconds);
  else {
    report("duration_in_room_over_30_min");
    await LocalStorage.setInt(secondsKey, told);
  }
}
