import type { Browser, Page } from "playwright-core";
import type { RunningService } from "../../service/startService";
import { clockAt, timeText } from "../../service/store/clock";
import { addGuest } from "../../service/store/guests";
import { addMeeting } from "../../service/store/meetings";
import { newPerson } from "./browser";

/** A guest in a meeting, on a page with the channels and no app. */
export class Member {
  constructor(
    readonly page: Page,
    readonly uid: string,
    private readonly token: string,
    private readonly room: string,
  ) {}

  /** A call to the media engine. */
  call(method: string, args: object = {}): Promise<unknown> {
    return this.page.evaluate((call) => window.member.call(call.method, call.args), { method, args: args as never });
  }

  /** Joins the media as the app does, with both devices on. */
  async join(): Promise<void> {
    for (const method of ["setAudioVolumeIndication", "enableCaptureVolumeIndication"]) {
      await this.call(method, { interval: 500 });
    }
    const { uid, token, room } = this;
    const code = await this.call("joinRoom", { token, roomName: room, uid });
    if (code !== 0) throw new Error(`The media room answered ${code}`);
    await this.switchDevices(true);
  }

  async switchDevices(on: boolean): Promise<void> {
    await this.call("stopLocalAudioStream", { stopped: !on });
    await this.call("stopLocalVideoStream", { stopped: !on });
  }

  /** Waits until the engine has told this, now or before. */
  async hears(name: string, data: object = {}): Promise<void> {
    await this.page.waitForFunction(
      (wanted) =>
        window.member.heard.some(
          (event) =>
            event.name === wanted.name &&
            Object.entries(wanted.data).every(([key, value]) => event.data[key] === value),
        ),
      { name, data },
    );
  }
}

/** A meeting that has begun. */
export function openMeeting({ store }: RunningService): string {
  const { uid: organiser } = addGuest(store, "organiser", 60);
  const begin = timeText(clockAt(Date.now()));
  const plan = { organiser, title: "Today", begin, duration: 3600, timeZone: "", cycle: 0, live: 0, instant: 0 };
  return addMeeting(store, plan, { maxmember: 100, roomTemplateAuthority: 16, roomTemplateStatus: 15 }).number;
}

/** Gives somebody a seat in the meeting, and no part in its media yet. */
export async function enter(browser: Browser, service: RunningService, room: string, query = ""): Promise<Member> {
  const page = await newPerson(browser, `${service.appOrigin}/e2e/pages/member.html${query}`);
  const { uid, token } = addGuest(service.store, "device", 3600);
  await page.evaluate((seat) => window.member.sit(seat.uid, seat.token, seat.room), { uid, token, room });
  return new Member(page, uid, token, room);
}
