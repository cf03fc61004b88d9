import type { MeetingSummaryInfo } from "../../../protocol/generated/global_pb";
import { ownZone } from "../../../protocol/ownZone";
import { KvLocalPlugin } from "../../bridges/KvLocalPlugin";
import { invitationText } from "../../components/share/invitationText";
import { KVLogger } from "../../core/log/KVLogger";
import { serverZone, TimeUtil } from "../../core/time/TimeUtil";
import { inZone, timeText } from "../../core/time/wallClock";
import { isAndroid } from "../../platform/device/platformKind";
import { KVMeetingUtil } from "../KVMeetingUtil";

/** Keeps a meeting's entry in the phone's calendar. A repeating meeting has one entry, which repeats. */
export const KVWriteCalendarUtil = {
  /** Writes nothing if the user denies access to the calendar. */
  async openCalendar(meeting: MeetingSummaryInfo): Promise<void> {
    let isAllowed = await KvLocalPlugin.checkCalendarAuthorization();
    if (!isAllowed && isAndroid()) {
      isAllowed = await KvLocalPlugin.jumpToOpenCalendarAuthorization(KVMeetingUtil.langinfos());
    }
    if (!isAllowed) return;
    KVLogger.logInfo(`write CalendarNote begintime:${meeting.beginTime}`);
    await KvLocalPlugin.addCalendarNote({
      ...entryOf(meeting),
      note: invitationText(meeting),
      cycleType: meeting.cycle,
    });
  },

  async updateCalendar(old: MeetingSummaryInfo, changed: MeetingSummaryInfo): Promise<void> {
    const { title, startTime, endTime } = entryOf(old);
    await KvLocalPlugin.updateCalendarEvent({
      oldTitle: title,
      oldStartTime: startTime,
      oldEndTime: endTime,
      ...entryOf(changed),
      note: invitationText(changed),
      meetingId: changed.meetingId,
      cycleType: changed.cycle,
      lastCycle: old.cycle,
    });
  },

  async removeCalendar(meeting: MeetingSummaryInfo): Promise<void> {
    await KvLocalPlugin.removeCalendarEvent({ ...entryOf(meeting), meetingId: meeting.meetingId });
  },
};

/**
 * In the meeting's own zone: in that of the phone, an hour that its clocks show twice in autumn would be ambiguous. The
 * end is the start plus the duration even if the clocks change between them: the whole series has this length.
 */
function entryOf(meeting: MeetingSummaryInfo) {
  const timeZone = ownZone(meeting);
  const start = inZone(TimeUtil.getMoment(meeting.beginTime, serverZone), timeZone);
  const after = (seconds: number) => timeText(start.add({ seconds }), "yyyy-MM-dd HH:mm:ss");
  return { title: meeting.title, timeZone, startTime: after(0), endTime: after(meeting.duration) };
}
