import type { Page } from "playwright-core";
import { test } from "vitest";
import { newPerson } from "../../support/browser";
import { hears, misses, sees, seesOnlyName } from "../../support/inRoom";
import { press, signIn } from "../../support/signIn";
import { setStage } from "../../support/stage";

const stage = setStage();
const computer = { viewport: { width: 1280, height: 800 }, isMobile: false, hasTouch: false };

const open = (options = {}) => newPerson(stage.browser, stage.service.appOrigin, options);
const reads = (page: Page, text: string) => page.getByText(text).first().waitFor();

/** Joins the meeting with that number from the home page. */
async function join(page: Page, number: string): Promise<void> {
  await press(page, "Join Meeting");
  await page.getByRole("textbox", { name: "Meeting ID" }).fill(number);
  await press(page, "Join");
}

test("one user starts a meeting, one joins by number, one without an account; they talk, leave and end it", async () => {
  const [anna, ben, carla] = [await open(), await open(), await open(computer)];
  await signIn(anna, stage.service, "13800000001", "Anna");
  await press(anna, "Quick Start");
  await press(anna, "Open");
  const number = ((await anna.getByText(/^ID: \d+$/).textContent()) as string).slice(4);

  await signIn(ben, stage.service, "13800000002", "Ben");
  await join(ben, number);
  await press(ben, "Open");

  await press(carla, "Agree");
  await press(carla, "Fast Join");
  await carla.getByRole("textbox", { name: "Meeting ID" }).fill(number);
  await carla.getByRole("textbox", { name: "Screen Name" }).fill("Carla");
  await carla.getByText("Camera on").click();
  await press(carla, "Join meeting");
  await press(carla, "Open");

  for (const page of [anna, ben, carla]) {
    await sees(page, "Anna", "Ben", "Carla");
    await hears(page, "Anna", "Ben", "Carla");
  }

  await press(ben, "Camera Off");
  for (const page of [anna, ben, carla]) await seesOnlyName(page, "Ben");
  await press(ben, "Camera On");
  for (const page of [anna, ben, carla]) await sees(page, "Ben");

  await press(ben, "Leave meeting");
  await press(ben, "Confirm");
  await ben.getByRole("heading", { name: "Meeting", exact: true }).waitFor();
  await misses(anna, "Ben");
  await sees(anna, "Anna", "Carla");

  await press(anna, "Leave meeting");
  await press(anna, "End meeting");
  await anna.getByRole("heading", { name: "Meeting", exact: true }).waitFor();
  await reads(carla, "Meeting ends");
  await carla.getByRole("button", { name: "Fast Join" }).waitFor();
});
