import type { Page } from "playwright-core";
import { afterEach, expect, test } from "vitest";
import { newPerson } from "../support/browser";
import { TestMeeting } from "../support/meeting";
import { setStage } from "../support/stage";

const stage = setStage();

// Whoever stays in a meeting goes on sending his picture.
afterEach(() => Promise.all(stage.browser.contexts().map((context) => context.close())));

const button = (page: Page, name: string) => page.getByRole("button", { name, exact: true });

const openPage = () => newPerson(stage.browser, `${stage.service.appOrigin}/e2e/pages/room.html`);

/** Opens the room of the next guest. */
async function enter(meeting: TestMeeting, page: Page): Promise<string> {
  const { uid, token, room } = meeting.invite();
  await page.waitForFunction(() => window.room);
  await page.evaluate((seat) => window.room.enter(seat.uid, seat.token, seat.room), { uid, token, room });
  return uid;
}

/** A host who asks the servers as the menus do that he has not got yet. */
async function hostOf(meeting: TestMeeting) {
  const { uid, token, room } = meeting.invite();
  const page = await newPerson(stage.browser, `${stage.service.appOrigin}/e2e/pages/roomState.html`);
  await page.waitForFunction(() => window.roomState);
  await page.evaluate((seat) => window.roomState.enter(seat.uid, seat.token, seat.room), { uid, token, room });
  return {
    ask: (name: string, wish: object) =>
      page.evaluate((asked) => window.roomState.ask(asked.name as never, asked.wish), { name, wish }),
    /** What he hears and sees of a member. */
    knows: (uid: string) =>
      page.evaluate((uid) => window.roomState.known().members.find(({ userId }) => userId === uid), uid),
  };
}

test("buttons, rights and what others hear and see agree", async () => {
  const meeting = new TestMeeting(stage.service);
  const host = await hostOf(meeting);
  const ann = await openPage();
  const uid = await enter(meeting, ann);
  const others = (isAudioOff: boolean, isVideoOff: boolean) =>
    expect.poll(() => host.knows(uid)).toMatchObject({ isAudioOff, isVideoOff });

  await button(ann, "Don't open").click();
  await others(false, true);
  await button(ann, "Camera On").click();
  await button(ann, "Microphone Off").click();
  await others(true, false);
  await button(ann, "Microphone on").click();
  await others(false, false);

  await host.ask("updateAllMediaAuth", { memberFAuthority: 2 });
  await others(true, false);
  await button(ann, "Apply to speak").click();
  await button(ann, "Cancel").waitFor();
  await host.ask("vmtgMtgmgrHostHandlerFAuthority", { applyMember: uid, isAgree: true, isApplyAudioType: true });
  await button(ann, "Microphone on").click();
  await others(false, false);
});

test("the camera starts without a question for whoever wants none", async () => {
  const ann = await openPage();
  await enter(new TestMeeting(stage.service), ann);
  await ann.getByText("No more inquiries").click();
  await ann.keyboard.press("Escape");
  await button(ann, "Open").click();
  await button(ann, "Camera Off").waitFor();

  await ann.reload();
  await enter(new TestMeeting(stage.service), ann);
  await button(ann, "Camera Off").waitFor();
});

test("a phone turns on its side and back, with all buttons in reach", async () => {
  const ann = await openPage();
  await enter(new TestMeeting(stage.service), ann);
  await button(ann, "Open").click();
  await button(ann, "Turn to landscape").click();
  await button(ann, "Turn upright").waitFor();
  await button(ann, "Camera Off").click();
  await button(ann, "Camera On").waitFor();
  await button(ann, "Turn upright").click();
  await button(ann, "Turn to landscape").waitFor();
});
