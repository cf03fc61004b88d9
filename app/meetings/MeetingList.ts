import { action, makeObservable, observableRef, reaction } from "mobx";
import { Temporal } from "temporal-polyfill";
import { MeetingService } from "../../protocol/catalogue";
import type { MeetingSummaryInfo } from "../../protocol/generated/global_pb";
import { maskedText } from "../../protocol/maskedText";
import { KVLogger } from "../core/log/KVLogger";
import { signedIn } from "../core/signedIn";
import { timeText } from "../core/time/wallClock";
import { send, toNothing } from "../requests/send";

/** The signed-in user's meetings around today, as far as their pages were asked for. */
export class MeetingList {
  meetings: readonly MeetingSummaryInfo[] = [];
  /** The last page that the user has scrolled to, counted from 0. Whoever shows the list keeps it current. */
  pageIndex = 0;

  constructor(
    private readonly name: string,
    /** 0 lists all meetings, 1 those that repeat. */
    private readonly cycleType: 0 | 1,
  ) {
    makeObservable<MeetingList, "keep">(this, { meetings: observableRef, keep: action }, { name });
    reaction(
      () => signedIn.uid,
      () => {
        this.pageIndex = 0;
        this.keep([]);
      },
    );
  }

  /** Asks for a page. The first one takes the place of the whole list, others follow it. A failure changes nothing. */
  async load({ pageIndex = 0, rows = 100 } = {}): Promise<readonly MeetingSummaryInfo[]> {
    const { uid } = signedIn;
    const answer = await send(MeetingService.vmtgMtgmgrQueryMeetingSchedule, {
      ...timeWindow(),
      rows,
      pageIndex,
      conds: { member: uid },
      cycleType: this.cycleType,
    }).catch(toNothing);
    if (answer?.rescode !== 0 || uid !== signedIn.uid) return this.meetings;
    const page = answer.meetingInfo;
    KVLogger.logInfo(`meetinglist ${this.name} index : ${pageIndex} ,length : ${page.length} info:${maskedText(page)}`);
    this.keep(pageIndex === 0 ? page : [...this.meetings, ...page]);
    return this.meetings;
  }

  private keep(meetings: readonly MeetingSummaryInfo[]): void {
    this.meetings = meetings;
  }
}

/** From yesterday to a month from now, by the device's clock. A day that the next month lacks runs over into the one after. */
function timeWindow(): { beginTime: string; endTime: string } {
  const now = Temporal.Now.plainDateTimeISO();
  const text = (time: Temporal.PlainDateTime) => timeText(time, "yyyy-MM-dd HH:mm:ss");
  const inMonth = now
    .with({ day: 1 })
    .add({ months: 1 })
    .add({ days: now.day - 1 });
  return { beginTime: text(now.subtract({ days: 1 })), endTime: text(inMonth) };
}
