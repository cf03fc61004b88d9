import type { BrowserContextOptions, Page } from "playwright-core";
import { expect, test } from "vitest";
import { newPerson } from "../../support/browser";
import { TestMeeting } from "../../support/meeting";
import { press } from "../../support/signIn";
import { setStage } from "../../support/stage";

const stage = setStage();

/** Opens a meeting's room for its host. */
async function openRoom(options: BrowserContextOptions): Promise<Page> {
  const page = await newPerson(stage.browser, `${stage.service.appOrigin}/e2e/pages/room.html`, options);
  await new TestMeeting(stage.service).openRoom(page, { nick: "Anna", closeCamera: true });
  await page.getByRole("article", { name: "Anna" }).waitFor();
  return page;
}

test("at a desk, a user mutes himself while he writes, and looks at the members without losing his text", async () => {
  const page = await openRoom({ viewport: { width: 1280, height: 720 }, hasTouch: false, isMobile: false });
  const meeting = page.getByRole("main");
  const beside = page.getByRole("complementary");
  const text = beside.getByRole("textbox", { name: "Message" });
  await press(meeting, "Chat");
  await text.waitFor();
  await page.keyboard.type("I am coming");
  await press(meeting, "Microphone Off");
  await meeting.getByRole("button", { name: "Microphone on", exact: true }).waitFor();
  await page.keyboard.type(" soon");

  await meeting.getByRole("button", { name: /^Participant/ }).click();
  await beside.getByRole("button", { name: /Anna/ }).click();
  const sheet = page.getByRole("dialog", { name: "More" });
  expect((await sheet.boundingBox())?.x).toBe(1280 - 375);
  await press(sheet, "Cancel");
  await press(meeting, "Chat");
  expect(await text.inputValue()).toBe("I am coming soon");
  await page.keyboard.press("Escape");
  await beside.waitFor({ state: "detached" });
  // The second click hits nothing that moves there, and leaves the focus in the field.
  await meeting.getByRole("button", { name: "Chat" }).dblclick();
  await page.keyboard.type("!");
  expect(await text.inputValue()).toBe("I am coming soon!");
  await meeting.getByRole("button", { name: "Chat" }).dblclick();
  await beside.waitFor({ state: "detached" });
  await press(meeting, "Microphone on");
});

test.each([
  { width: 820, height: 1180 },
  { width: 1180, height: 820 },
])("a tablet of $width by $height shows the whiteboard and the chat as it is held", async (viewport) => {
  const page = await openRoom({ viewport });
  const meeting = page.getByRole("main");
  expect(await page.getByRole("button", { name: "Turn to landscape" }).isVisible()).toBe(false);
  await meeting.locator("button", { hasText: "More" }).click();
  await press(page, "Whiteboard");
  const board = page.locator("canvas").first();
  await page.getByText("1/5").waitFor({ state: "attached" });
  const whole = await board.boundingBox();
  expect(whole?.width).toBe(viewport.width);
  expect(whole?.height).toBeLessThan(viewport.height + 1);
  expect(whole?.width).toBeGreaterThan(whole?.height ?? 0);

  await press(meeting, "Controls");
  await meeting.getByRole("button", { name: /^Participant/ }).click();
  await page.getByRole("complementary").waitFor();
  const rest = await board.boundingBox();
  expect((rest?.width ?? 0) + 375).toBe(viewport.width);
  expect((rest?.width ?? 0) / (rest?.height ?? 1)).toBeCloseTo((whole?.width ?? 0) / (whole?.height ?? 1), 1);
  await press(meeting, "Microphone Off");
  await meeting.getByRole("button", { name: "Microphone on", exact: true }).waitFor();
});
