import { makeAutoObservable } from "mobx";
import type { KVIMContentBean } from "./KVIMContentBean";

/** One line over the picture. */
export interface DanmakuBean {
  /** When it came up, in milliseconds since 1970. */
  readonly insertTime: number;
  readonly imContentBean: KVIMContentBean;
}

const most = 3;

/** In milliseconds: how long a line stays up while others wait, and otherwise. */
const shortStay = 2_000;
const longStay = 5_000;

/** Has new lines come up over the picture, each for a few seconds. Those that find no place wait. */
export class IMFactoryHelper {
  /** The newest stands first. */
  displayList: readonly DanmakuBean[] = [];
  private waiting: KVIMContentBean[] = [];
  private isRunning = false;
  private stay = longStay;
  private actionTimer: ReturnType<typeof setInterval> | undefined;

  constructor() {
    makeAutoObservable(this, {}, { name: "IMFactoryHelper", deep: false });
  }

  add(line: KVIMContentBean): void {
    this.waiting.push(line);
    if (this.isRunning) this.imUpdateEvent();
  }

  /** Goes on after a pause. The next line comes up at once, if need be in the place of the oldest. */
  onResume(): void {
    this.isRunning = true;
    if (this.waiting.length > 0) this.show(this.displayList.slice(0, most - 1), 1);
    this.tick();
  }

  /** What is up stays, and what comes waits. */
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

/** How many lines may come up at a time. Where few were up, they do not all come at once. */
function freePlaces(shown: number, staying: number): number {
  if (shown === 0) return 1;
  if (shown === staying) return most - shown;
  return shown === most ? most - staying : Math.ceil((most - staying) / 2);
}
