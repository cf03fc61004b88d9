import { makeAutoObservable } from "mobx";
import type { KVIMContentBean } from "./KVIMContentBean";

/** One chat line shown over the video. */
export interface DanmakuBean {
  /** When it was shown, in milliseconds since 1970. */
  readonly insertTime: number;
  readonly imContentBean: KVIMContentBean;
}

const most = 3;
/** After a flood, new lines would otherwise come an hour late. */
const mostWaiting = 30;

/** In milliseconds: how long a line is shown while others wait, and while none do. */
const shortStay = 2_000;
const longStay = 5_000;

/** Shows new chat lines over the video, each for a few seconds. Lines wait while there is no free place. */
export class IMFactoryHelper {
  /** The newest first. */
  displayList: readonly DanmakuBean[] = [];
  private waiting: KVIMContentBean[] = [];
  private isRunning = false;
  private stay = longStay;
  private actionTimer: ReturnType<typeof setInterval> | undefined;

  constructor() {
    makeAutoObservable(this, {}, { name: "IMFactoryHelper", deep: false });
  }

  add(line: KVIMContentBean): void {
    this.waiting = [...this.waiting, line].slice(-mostWaiting);
    if (this.isRunning) this.imUpdateEvent();
  }

  /** Continues after a pause. The next line is shown at once and replaces the oldest if there is no free place. */
  onResume(): void {
    this.isRunning = true;
    if (this.waiting.length > 0) this.show(this.displayList.slice(0, most - 1), 1);
    this.tick();
  }

  /** Pauses: shown lines stay, and new ones wait. */
  stopTimer(): void {
    this.isRunning = false;
    this.stopTicking();
  }

  clearMessage(): void {
    this.waiting = [];
    this.show([], 0);
    this.stopTicking();
  }

  private imUpdateEvent(): void {
    const oldest = Date.now() - this.stay;
    const staying = this.displayList.filter(({ insertTime }) => insertTime > oldest);
    this.show(staying, freePlaces(this.displayList.length, staying.length));
    this.tick();
  }

  private show(staying: readonly DanmakuBean[], places: number): void {
    const insertTime = Date.now();
    const coming = this.waiting.splice(0, places).map((imContentBean) => ({ insertTime, imContentBean }));
    if (coming.length > 0 || staying.length < this.displayList.length) {
      this.displayList = [...coming.toReversed(), ...staying];
    }
    this.stay = this.waiting.length > 0 ? shortStay : longStay;
  }

  private tick(): void {
    if (this.displayList.length === 0 && this.waiting.length === 0) this.stopTicking();
    else this.actionTimer ??= setInterval(() => this.imUpdateEvent(), 1000);
  }

  private stopTicking(): void {
    clearInterval(this.actionTimer);
    this.actionTimer = undefined;
  }
}

/** How many waiting lines may be shown now. The free places are not always all filled at once. */
function freePlaces(shown: number, staying: number): number {
  if (shown === 0) return 1;
  if (shown === staying) return most - shown;
  return shown === most ? most - staying : Math.ceil((most - staying) / 2);
}
