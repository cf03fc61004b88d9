import { makeAutoObservable, reaction } from "mobx";
import { Temporal } from "temporal-polyfill";
import { MeetingService } from "../../protocol/catalogue";
import type { MeetingSummaryInfo } from "../../protocol/generated/global_pb";
import { maskedText } from "../../protocol/maskedText";
import { RefreshController } from "../components/lists/refresh/RefreshController";
import { KVLogger } from "../core/log/KVLogger";
import { signedIn } from "../core/signedIn";
import { timeText } from "../core/time/wallClock";
import { deviceZone } from "../platform/device/deviceZone";
import { send, toNothing } from "../requests/send";

const rows = 100;

interface MeetingPage {
  /** The number of the request that brought the page. Higher is newer. */
  question: number;
  meetings: readonly MeetingSummaryInfo[];
}

/** The signed-in user's meetings from yesterday to a month from now, as far as they are loaded. */
export class MeetingList {
  /** "unknown" until the first request succeeds or fails. A later failure leaves "known" as it is. */
  state: "unknown" | "failed" | "known" = "unknown";
  /** Tells the view how refreshes and loads ended. */
  readonly ends = new RefreshController();
  private pages: readonly MeetingPage[] = [];
  private questions = 0;
  private refreshes = 0;
  private lastRefresh = Promise.resolve(false);

  constructor(
    private readonly name: string,
    /** 0 lists all meetings, 1 those that repeat. */
    private readonly cycleType: 0 | 1,
  ) {
    makeAutoObservable(this, {}, { name: "MeetingList", deep: false });
    reaction(
      () => signedIn.uid,
      () => this.forget(),
    );
  }

  /** Unsorted and without duplicates: the newest answer wins. */
  get meetings(): readonly MeetingSummaryInfo[] {
    const fromOld = this.pages.toSorted((a, b) => a.question - b.question).flatMap(({ meetings }) => meetings);
    return [...new Map(fromOld.map((meeting) => [meeting.meetingId, meeting])).values()];
  }

  /**
   * Reloads all loaded pages, or only the first one, and shows them together. Returns whether all succeeded.
   * A later refresh replaces one under way, and both return the later one's result.
   */
  refresh({ fromStart = false } = {}): Promise<boolean> {
    if (signedIn.uid === "0") return Promise.resolve(false);
    this.lastRefresh = this.askAnew(fromStart);
    return this.lastRefresh;
  }

  /** Loads the page after the last full one. */
  async loadMore(): Promise<void> {
    const isShort = ({ meetings }: MeetingPage) => meetings.length < rows;
    const firstShort = this.pages.findIndex(isShort);
    const pageIndex = firstShort < 0 ? this.pages.length : firstShort;
    const page = await this.ask(pageIndex, timeWindow());
    const newest = this.pages[pageIndex]?.question ?? 0;
    // Meanwhile a refresh may have loaded a newer copy of this page, or reset the list to its first page.
    if (page && page.question > newest && pageIndex <= this.pages.length) {
      this.keep([...this.pages.slice(0, pageIndex), page, ...this.pages.slice(pageIndex + 1)]);
    }
    this.ends.finishLoad({ success: page !== undefined, noMore: this.pages.some(isShort) });
  }

  private async askAnew(fromStart: boolean): Promise<boolean> {
    this.refreshes += 1;
    const refresh = this.refreshes;
    const count = fromStart ? 1 : Math.max(1, this.pages.length);
    if (this.state === "failed") this.setState("unknown");
    const within = timeWindow();
    const answers = await Promise.all(Array.from({ length: count }, (_, pageIndex) => this.ask(pageIndex, within)));
    if (refresh !== this.refreshes) return this.lastRefresh;
    const pages = answers.filter((page) => page !== undefined);
    if (pages.length === count) {
      // More may have been loaded meanwhile.
      this.keep(fromStart ? pages : [...pages, ...this.pages.slice(count)]);
      this.ends.resetLoadState();
      return true;
    }
    if (this.state === "unknown") this.setState("failed");
    return false;
  }

  /** Undefined after an error or a refusal, or when the user has signed out meanwhile. */
  private async ask(pageIndex: number, within: ReturnType<typeof timeWindow>): Promise<MeetingPage | undefined> {
    const { uid } = signedIn;
    this.questions += 1;
    const question = this.questions;
    const answer = await send(MeetingService.vmtgMtgmgrQueryMeetingSchedule, {
      ...within,
      rows,
      pageIndex,
      conds: { member: uid },
      cycleType: this.cycleType,
    }).catch(toNothing);
    if (answer?.rescode !== 0 || uid !== signedIn.uid) return undefined;
    const { meetingInfo: meetings } = answer;
    KVLogger.logInfo(
      `meetinglist ${this.name} index : ${pageIndex} ,length : ${meetings.length} info:${maskedText(meetings)}`,
    );
    return { question, meetings };
  }

  private keep(pages: readonly MeetingPage[]): void {
    this.pages = pages;
    this.state = "known";
  }

  private setState(state: MeetingList["state"]): void {
    this.state = state;
  }

  private forget(): void {
    this.refreshes += 1;
    this.lastRefresh = Promise.resolve(false);
    this.pages = [];
    this.state = "unknown";
    this.ends.resetLoadState();
  }
}

/**
 * Whether a meeting with this start, in the service's time, is too far ahead for the lists. In the first day after
 * their end it may still be listed: the service adds a day, as the device may be in any time zone.
 */
export function isBeyondLists(beginTime: string): boolean {
  return beginTime > timeWindow().endTime;
}

/** By the device's clock. If the next month is too short, the rest is added: January 31 leads to March 3. */
function timeWindow(): { beginTime: string; endTime: string } {
  const now = Temporal.Now.plainDateTimeISO(deviceZone());
  const text = (time: Temporal.PlainDateTime) => timeText(time, "yyyy-MM-dd HH:mm:ss");
  const inMonth = now
    .with({ day: 1 })
    .add({ months: 1 })
    .add({ days: now.day - 1 });
  return { beginTime: text(now.subtract({ days: 1 })), endTime: text(inMonth) };
}
