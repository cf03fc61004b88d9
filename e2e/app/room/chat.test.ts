import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { newPerson } from "../../support/browser";
import { cuttableSocket } from "../../support/cuttableSocket";
import { TestMeeting } from "../../support/meeting";
import { press } from "../../support/signIn";
import { setStage } from "../../support/stage";

const stage = setStage();

/** Opens the meeting's room for a new member, on a phone held sideways, where the bar has the chat. */
async function enter(meeting: TestMeeting, nick: string) {
  const page = await newPerson(stage.browser, "about:blank", { viewport: { width: 812, height: 375 } });
  const line = await cuttableSocket(page);
  await page.goto(`${stage.service.appOrigin}/e2e/pages/room.html`);
  await meeting.openRoom(page, { nick, closeCamera: true });
  await page.getByRole("article", { name: nick }).waitFor();
  return { page, line };
}

async function openChat(page: Page): Promise<void> {
  await page.getByRole("button", { name: /^Chat/ }).click();
  await page.getByRole("textbox", { name: "Message" }).waitFor();
}

async function say(page: Page, text: string): Promise<void> {
  await page.getByRole("textbox", { name: "Message" }).fill(text);
  await press(page, "Send");
}

/** The author and the text of each line in the open chat. */
const lines = (page: Page) =>
  page
    .getByRole("list", { name: "Chat" })
    .getByRole("listitem")
    .evaluateAll((rows) =>
      rows.map((row) => [...row.querySelectorAll("bdi")].map((part) => part.textContent).join(": ")),
    );

test("three people write to all and to one member, and see the same chat after a reconnect", async () => {
  const meeting = new TestMeeting(stage.service);
  const [anna, ben, carla] = await Promise.all([
    enter(meeting, "Anna"),
    enter(meeting, "Ben"),
    enter(meeting, "Carla"),
  ]);
  await openChat(anna.page);
  await say(anna.page, "Hello\nall");
  const popups = ben.page.getByRole("log", { name: "Chat" });
  await popups.getByText("Anna : Hello all").waitFor();
  await ben.page.getByRole("button", { name: "Chat New messages" }).waitFor();

  await press(anna.page, "Recipient: All");
  await press(anna.page.getByRole("dialog", { name: "Recipient" }), "Ben");
  await say(anna.page, "Only you");
  await popups.getByText("Tell you : Only you").waitFor();

  await openChat(ben.page);
  await openChat(carla.page);
  expect(await lines(ben.page)).toEqual(["Anna: Hello\nall", "Anna: Only you"]);
  expect(await lines(carla.page)).toEqual(["Anna: Hello\nall"]);

  await ben.line.cut();
  await say(carla.page, "Ben?");
  await say(ben.page, "I am back");
  await ben.page.getByRole("status", { name: "Loading" }).waitFor();
  expect(await ben.page.getByRole("textbox", { name: "Message" }).inputValue()).toBe("I am back");
  ben.line.mend();
  const end = ["Carla: Ben?", "Ben: I am back"];
  for (const { page } of [anna, ben, carla]) {
    await expect.poll(async () => (await lines(page)).slice(-2)).toEqual(end);
  }
  await expect.poll(() => ben.page.getByRole("textbox", { name: "Message" }).inputValue()).toBe("");
  expect(await anna.page.getByText("I am back").count()).toBe(1);
});
