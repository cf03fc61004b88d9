import type { Page } from "playwright-core";
import { beforeAll, expect, test } from "vitest";
import { type Seeded, seed } from "../../service/seed";
import { newPerson } from "../support/browser";
import { cuttableSocket } from "../support/cuttableSocket";
import { enterMeeting } from "../support/enterMeeting";
import { setStage } from "../support/stage";

const stage = setStage();
let seeded: Seeded;

beforeAll(async () => {
  seeded = await seed(stage.service.store, {
    accounts: [
      { key: "ann", mobile: "13800000001" },
      { key: "ben", mobile: "13800000002" },
    ],
    meetings: [{ key: "today", organiser: "ann", title: "Today", begin: "+0m", minutes: 60 }],
  });
});

/** Adds a member to the meeting, on a page that writes the chat's events into its title. */
async function member(key: string) {
  const page = await newPerson(stage.browser, "about:blank");
  const line = await cuttableSocket(page);
  await page.goto(`${stage.service.appOrigin}/e2e/pages/channels.html`);
  await page.evaluate(() => {
    document.title = "";
    window.channels.eventChannel("portix_chatto_event").listen(null, (event) => {
      const { methodName, broadcastData } = JSON.parse(JSON.stringify(event));
      if (methodName === "onUpdateChannelState") document.title += ` state:${broadcastData.toState}`;
      if (methodName === "afterReceivingMessage") document.title += ` ${broadcastData.chatContent.content}`;
      if (methodName === "didChatRoomMemberOffline") document.title += " offline";
    });
  });
  const person = seeded.accounts[key];
  const room = seeded.meetings.today?.meetingid;
  if (!person || !room) throw new Error(`"${key}" is not in the seed`);
  await enterMeeting(page, person, room);
  const say = (content: string) =>
    page.evaluate(
      async ({ id, content }) => {
        const receiver = { id, type: "ChatRoom" };
        const message = { receiver, target: receiver, chatContent: { dataType: 5, content }, uuid: content };
        const answer = await window.channels.methodChannel("portix_chatto").invoke("sendMessage", message);
        return (answer as { success: boolean }).success;
      },
      { id: Number(room), content },
    );
  return { page, line, say };
}

const hears = (page: Page, text: string) => page.waitForFunction((text) => document.title.endsWith(text), text);

test("a member who was offline gets every event once and in order, also after a restart of the service", async () => {
  const ann = await member("ann");
  const ben = await member("ben");
  await ann.say("one");
  await hears(ben.page, "one");

  await ben.line.cut();
  await ann.say("two");
  await ann.say("three");
  // What he writes meanwhile is sent after the reconnect.
  const answer = ben.say("four");
  await hears(ben.page, "state:1");
  ben.line.mend();
  expect(await answer).toBe(true);
  await hears(ann.page, "four");
  expect(await ben.page.title()).toBe("state:2 one state:1 two three state:2");

  await stage.service.restart();
  await hears(ben.page, "state:1 state:2");
  await hears(ann.page, "state:1 state:2");
  expect(await ann.say("five")).toBe(true);
  await hears(ben.page, "five");
});

test("a reopened page signs the same user in, and a sign-in elsewhere signs him out", async () => {
  const { page } = await member("ann");
  const autoLogin = (): Promise<Record<string, unknown>> =>
    page.evaluate(async () => {
      document.title = "";
      const { methodChannel, eventChannel } = window.channels;
      eventChannel("portix_acctra.event").listen(null, (event) => {
        document.title = JSON.stringify(event);
      });
      return JSON.parse(JSON.stringify(await methodChannel("portix_acctra").invoke("autoLoginWithParameters", {})));
    });
  await page.reload();
  const user = await autoLogin();
  expect(user).toMatchObject({ code: 0, uid: Number(seeded.accounts.ann?.uid) });
  expect(user).not.toHaveProperty("signin");

  await member("ann");
  await page.waitForFunction(() => document.title.includes('"kickOff"'));
  await page.reload();
  expect(await autoLogin()).toMatchObject({ code: 1 });
});
