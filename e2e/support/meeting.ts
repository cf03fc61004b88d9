import { randomUUID } from "node:crypto";
import type { Browser, Page } from "playwright-core";
import type { RunningService } from "../../service/startService";
import { addGuest, type GuestToken } from "../../service/store/guests";
import { addMeetingNow } from "../../service/testing/addMeetingNow";
import { newPerson } from "./browser";

/** A guest in a meeting, on a page with the channels and no app. */
export class Member {
  constructor(
    readonly page: Page,
    readonly uid: string,
    readonly token: string,
    readonly room: string,
  ) {}

  /** Tells the meeting that the member has started or stopped sharing his screen. */
  announceShare(on: boolean): Promise<void> {
    const { uid, room } = this;
    return this.page.evaluate((share) => window.member.announceShare(share.room, share.uid, share.on), {
      room,
      uid,
      on,
    });
  }

  /** A call to the media engine, or on another channel. */
  call(method: string, args: object = {}, channel = "portixsonari"): Promise<unknown> {
    return this.page.evaluate((call) => window.member.call(call.method, call.args, call.channel), {
      method,
      args: args as never,
      channel,
    });
  }

  /**
   * Joins the media as the app does. Without a graphics card the beauty filter takes more time than everything else.
   */
  async join({ devices = true, beauty = false } = {}): Promise<void> {
    const { uid, token, room: roomName } = this;
    const code = await this.page.evaluate(
      ({ beauty, join }) => {
        const { call } = window.member;
        void call("enableBeauty", { enable: beauty, style: 0 });
        void call("setAudioVolumeIndication", { interval: 500 });
        void call("enableCaptureVolumeIndication", { interval: 500 });
        return call("joinRoom", join);
      },
      { beauty, join: { uid, token, roomName } },
    );
    if (code !== 0) throw new Error(`The media room answered ${code}`);
    if (devices) await this.switchDevices(true);
  }

  async switchDevices(on: boolean): Promise<void> {
    const methods = ["stopLocalAudioStream", "stopLocalVideoStream"];
    await Promise.all(methods.map((method) => this.call(method, { stopped: !on })));
  }

  /** Waits for this event of the engine. Events after `since` count, too. */
  async hears(name: string, data: object = {}, since = 0): Promise<void> {
    const told = ({ name, data, since }: { name: string; data: object; since: number }) =>
      window.member.heard.some((event) => {
        const holds = Object.entries(data).every(([key, value]) => event.data[key] === value);
        return event.name === name && event.at > since && holds;
      });
    await this.page.waitForFunction(told, { name, data, since }).catch(() => {
      throw new Error(`No ${name} with ${JSON.stringify(data)}`);
    });
  }
}

/** A meeting that has started. The first member is its host. */
export class TestMeeting {
  private readonly room: string;
  private host: GuestToken | undefined;

  constructor(private readonly service: RunningService) {
    this.host = this.newGuest();
    this.room = addMeetingNow(service.store, this.host.uid);
  }

  /** Each on a device of his own: a second guest on the same one takes the place of the first. */
  private newGuest(): GuestToken {
    return addGuest(this.service.store, randomUUID(), 3600);
  }

  /** A new guest who may join. */
  invite(): GuestToken & { room: string } {
    const guest = this.host ?? this.newGuest();
    this.host = undefined;
    return { ...guest, room: this.room };
  }

  /** Opens the app's room for a new guest on a page at `room.html`. Returns his uid. */
  async openRoom(page: Page, more: object = {}): Promise<string> {
    const { uid, token, room } = this.invite();
    await page.waitForFunction(() => window.room);
    await page.evaluate((seat) => window.room.enter(seat.uid, seat.token, seat.room, seat.more), {
      uid,
      token,
      room,
      more,
    });
    return uid;
  }

  /** Adds a guest to the meeting who does not join the media yet. */
  async enter(browser: Browser, query = "", beforeItConnects?: (page: Page) => Promise<unknown>): Promise<Member> {
    const { uid, token } = this.invite();
    const page = await newPerson(browser, `${this.service.appOrigin}/e2e/pages/member.html${query}`);
    await beforeItConnects?.(page);
    await page.evaluate((seat) => window.member.sit(seat.uid, seat.token, seat.room), { uid, token, room: this.room });
    return new Member(page, uid, token, this.room);
  }
}
