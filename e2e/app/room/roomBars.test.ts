import type { BrowserContextOptions, Locator, Page } from "playwright-core";
import { expect, test } from "vitest";
import { newPerson } from "../../support/browser";
import { TestMeeting } from "../../support/meeting";
import { setStage } from "../../support/stage";

const stage = setStage();

const button = (page: Page, name: string) => page.getByRole("button", { name, exact: true });

const openPage = (options?: BrowserContextOptions) =>
  newPerson(stage.browser, `${stage.service.appOrigin}/e2e/pages/room.html`, options);

test("a host mutes all, lets one speak, mutes him again and asks him to speak; all screens agree", async () => {
  const meeting = new TestMeeting(stage.service);
  const [host, ann] = [await openPage(), await openPage()];
  await meeting.openRoom(host, { nick: "Host", closeCamera: true });
  // Whoever comes before the host's page has joined is no news to her.
  await host.getByRole("article", { name: "Host" }).waitFor();
  await host.getByRole("status", { name: "Loading" }).waitFor({ state: "detached" });
  await meeting.openRoom(ann, { nick: "Ann" });
  const inList = host.getByRole("tabpanel", { name: "All" }).getByRole("button", { name: /^Ann/ });
  /** The state of her devices in the host's list. */
  const others = (...signs: string[]) =>
    expect
      .poll(() => inList.getByRole("img").evaluateAll((signs) => signs.map((sign) => sign.getAttribute("alt"))))
      .toEqual(signs);
  const choose = async (item: string) => {
    await inList.click();
    await button(host, item).click();
  };

  await button(ann, "Don't open").click();
  // For screen readers. Her name may come after her.
  await host.getByText(/Ann joined|is now called Ann/).waitFor({ state: "attached" });
  await host.getByRole("button", { name: /^Participant/ }).click();
  await others("Camera Off", "Microphone on");
  await button(ann, "Camera On").click();
  await button(ann, "Microphone Off").click();
  await others("Microphone Off");
  await button(ann, "Microphone on").click();
  await others("Microphone on");

  await button(host, "Back").click();
  await host.getByRole("article", { name: "Host" }).click();
  await host.locator("button", { hasText: "More" }).click();
  await button(host, "Mute all").click();
  await button(ann, "Apply to speak").click();
  await button(ann, "Cancel").waitFor();
  await host.getByRole("button", { name: /^Participant.* Applying$/ }).click();
  await others("Apply to speak");
  await host.getByRole("tab", { name: "Applying(1)" }).click();
  await button(host, "Enable microphone").click({ delay: 300 });
  // Users of a keyboard go on in the list.
  await host.getByRole("tabpanel", { name: "Applying" }).locator(":focus").waitFor();
  await button(ann, "Microphone on").click();
  await host.getByRole("tab", { name: /^All/ }).click();
  await others("Microphone on");

  await ann.getByRole("article", { name: "Ann" }).getByRole("button", { name: "More" }).click();
  await button(ann, "Screen Name").click();
  await ann.getByRole("textbox", { name: "Enter Screen Name" }).fill("Ann Lee");
  await button(ann, "Confirm").click();
  await host.getByRole("button", { name: "Ann Lee" }).first().waitFor();

  await choose("Disable microphone");
  await button(ann, "Apply to speak").waitFor();
  await others("Microphone Off");
  await choose("Enable microphone");
  await button(ann, "Turn on").click();
  await button(ann, "Microphone Off").waitFor();
  await others("Microphone on");
});

/** Holds back the answer of the media room, as a slow line does. */
async function holdJoin(page: Page) {
  let letIn = () => {};
  const isOver = new Promise<void>((resolve) => (letIn = resolve));
  /** What the page has told the others about its sound and picture. */
  const told: { audio: boolean }[] = [];
  await page.routeWebSocket(/\/ws$/, (socket) => {
    const service = socket.connectToServer();
    let join: number | undefined;
    socket.onMessage((frame) => {
      const { id, ch, m, a } = JSON.parse(String(frame));
      if (ch === "media" && m === "join") join = id;
      if (ch === "media" && m === "state") told.push(a);
      service.send(frame);
    });
    service.onMessage(async (frame) => {
      if (JSON.parse(String(frame)).id === join) await isOver;
      socket.send(frame);
    });
  });
  return { letIn, told };
}

test("a user on a slow line switches his microphone off before the others can hear him", async () => {
  const ann = await newPerson(stage.browser, "about:blank");
  const { letIn, told } = await holdJoin(ann);
  await ann.goto(`${stage.service.appOrigin}/e2e/pages/room.html`);
  await new TestMeeting(stage.service).openRoom(ann, { closeCamera: true });
  await button(ann, "Microphone Off").click();
  letIn();
  await expect.poll(() => button(ann, "Microphone on").isEnabled()).toBe(true);
  expect(told.filter(({ audio }) => audio)).toEqual([]);
  await button(ann, "Microphone on").click();
  await expect.poll(() => told.at(-1)?.audio).toBe(true);
});

test.each([
  ["Open", "Camera Off"],
  ["Don't open", "Camera On"],
])("the answer of a user who wants no more questions is remembered: %s", async (answer, offered) => {
  const ann = await openPage();
  await new TestMeeting(stage.service).openRoom(ann);
  await ann.getByText("No more inquiries").click();
  await ann.keyboard.press("Escape");
  await button(ann, answer).click();
  await button(ann, offered).waitFor();

  // A reload at once could be faster than the disk.
  const later = await ann.context().newPage();
  await later.goto(ann.url());
  await new TestMeeting(stage.service).openRoom(later);
  await button(later, offered).waitFor();
});

test("a phone is turned sideways and back, with all buttons in reach", async () => {
  const ann = await openPage();
  await new TestMeeting(stage.service).openRoom(ann);
  await button(ann, "Open").click();
  await button(ann, "Turn to landscape").click();
  await button(ann, "Turn upright").waitFor();
  await button(ann, "Camera Off").click();
  await button(ann, "Camera On").waitFor();
  await button(ann, "Turn upright").click();
  await button(ann, "Turn to landscape").waitFor();
});

test("on a computer that shows everything four times as large, all buttons stay in sight", async () => {
  const screen = { width: 320, height: 256 };
  const ann = await openPage({ viewport: screen, hasTouch: false, isMobile: false });
  await new TestMeeting(stage.service).openRoom(ann, { closeCamera: true });
  await button(ann, "Participant 1").waitFor();
  const names = ["Leave meeting", "Microphone Off", "Camera On", "Share Screen", "Invite", "More", "Chat"];
  for (const name of names) await expectInSight(button(ann, name));
  await button(ann, "Chat").click();
  for (const name of ["Back", "Send"]) await expectInSight(button(ann, name));

  async function expectInSight(control: Locator) {
    const { x, y, width, height } = (await control.last().boundingBox()) ?? { x: -1, y: 0, width: 0, height: 0 };
    expect([x >= 0, y >= 0, x + width <= screen.width, y + height <= screen.height]).toEqual([true, true, true, true]);
  }
});
