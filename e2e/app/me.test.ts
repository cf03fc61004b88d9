import { readFile } from "node:fs/promises";
import { join } from "node:path";
import { strFromU8, unzipSync } from "fflate";
import type { Route } from "playwright-core";
import { expect, test } from "vitest";
import { seed } from "../../service/seed";
import { newPerson } from "../support/browser";
import { press, signIn } from "../support/signIn";
import { setStage } from "../support/stage";

const stage = setStage();

const open = () => newPerson(stage.browser, stage.service.appOrigin);

test("a new profile picture is shown in the user's next meeting", async () => {
  const [anna, ben] = [await open(), await open()];
  await signIn(anna, stage.service, "13800000001", "Anna");
  await press(anna, "Me");
  await press(anna, "Anna");
  const choose = async (photo: Buffer) => {
    const asked = anna.waitForEvent("filechooser");
    await anna.getByRole("button", { name: "Avatar" }).click();
    await press(anna, "Select from album");
    await (await asked).setFiles({ name: "photo.jpg", mimeType: "image/jpeg", buffer: photo });
  };
  await choose(Buffer.from("A text"));
  await anna.getByText("This picture cannot be used").waitFor();
  // Any picture works, so this is a screenshot of the page.
  await choose(await anna.screenshot({ type: "jpeg" }));
  await anna.route("**/upload/**", (route) => route.abort(), { times: 1 });
  await press(anna, "Save");
  await anna.getByText("Failed to upload avatar").waitFor();

  const uploads: Route[] = [];
  await anna.route("**/upload/**", (route) => void uploads.push(route));
  await press(anna, "Save");
  await expect.poll(() => uploads.length).toBe(1);
  await press(anna, "Back");
  const stored = anna.waitForEvent("requestfinished", (request) => request.url().includes("/upload/"));
  await uploads[0]?.continue();
  await stored;
  await choose(await anna.screenshot({ type: "jpeg" }));
  await press(anna, "Save");
  await expect.poll(() => uploads.length).toBe(2);
  expect(stage.service.store.row("SELECT images FROM accounts")).toEqual({ images: "" });
  await uploads[1]?.continue();
  await anna.getByRole("heading", { name: "My Account" }).waitFor();
  await press(anna, "Back");
  await press(anna, "Meeting");
  await press(anna, "Quick Start");
  await press(anna, "Open");
  const number = ((await anna.getByText(/^ID: \d+$/).textContent()) as string).slice(4);

  await signIn(ben, stage.service, "13800000002", "Ben");
  await press(ben, "Join Meeting");
  await ben.getByRole("textbox", { name: "Meeting ID" }).fill(number);
  await press(ben, "Join");
  await press(ben, "Open");
  await ben.getByRole("button", { name: /^Participant/ }).click();
  const portrait = ben.getByRole("listitem").filter({ hasText: "Anna" }).locator("img[src*='.jpg']");
  // Every member's list loads it, so it has no more pixels than the finest screens show.
  await expect.poll(() => portrait.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBe(240);
});

test("a stored name that is longer than the limit can be shortened", async () => {
  const nick = "😀".repeat(15);
  await seed(stage.service.store, { accounts: [{ key: "smiling", mobile: "13800000005", nick }] });
  const page = await open();
  await signIn(page, stage.service, "13800000005");
  await press(page, "Me");
  await press(page, nick);
  await page.getByRole("button", { name: nick }).click();
  const field = page.getByLabel("Display Name");
  await field.press("End");
  await field.press("Backspace");
  await press(page, "Save");
  await page.getByRole("button", { name: `Display Name ${"😀".repeat(14)}`, exact: true }).waitFor();
});

test("feedback arrives with the log of the steps before it", async () => {
  const page = await open();
  await signIn(page, stage.service, "13800000003", "Clara");
  await press(page, "Me");
  await press(page, "Feedback");
  await page.getByRole("textbox", { name: "Contact" }).fill("+86 138-0000");
  await page.getByRole("textbox", { name: "Feedback" }).fill("很好 👍");
  await page.context().setOffline(true);
  await press(page, "Submit feedback");
  await page.getByText("Network is unavailable").waitFor();
  await page.context().setOffline(false);
  await press(page, "Submit feedback");
  await page.getByText("Thanks for your feedback").waitFor();

  const { dataFolder, store } = stage.service;
  const [kept] = store.rows<{ report: string; archive: string }>("SELECT report, archive FROM feedback");
  expect(JSON.parse(kept?.report ?? "")).toMatchObject({ data: { feedback: "很好 👍" } });
  const logs = unzipSync(await readFile(join(dataFolder, "feedback", kept?.archive ?? "")));
  const log = Object.values(logs)
    .map((file) => strFromU8(file))
    .join("");
  // The tap that opened the page.
  expect(log).toContain("20201/0007");
});
