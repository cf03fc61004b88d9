import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { seed } from "../../service/seed";
import { newPerson } from "../support/browser";
import { press, signIn } from "../support/signIn";
import { setStage } from "../support/stage";

const stage = setStage();

async function open(phone: string, options = {}): Promise<Page> {
  const page = await newPerson(stage.browser, stage.service.appOrigin, options);
  await signIn(page, stage.service, phone);
  return page;
}

const list = (page: Page) => page.getByRole("list", { name: "Meeting agenda" });

/** As a finger does it that draws the list down. */
async function pull(page: Page): Promise<void> {
  await page.getByRole("button", { name: "Quick Start" }).focus();
  await page.keyboard.press("PageUp");
}

async function leave(page: Page): Promise<void> {
  await press(page, "Leave meeting");
  await press(page, "Confirm");
}

test("one plans and joins, one is invited and follows, one knows nothing; afterwards nobody is in it", async () => {
  await seed(stage.service.store, {
    accounts: [
      { key: "ann", mobile: "13800000001", nick: "Ann" },
      { key: "ben", mobile: "13800000002", nick: "Ben" },
      { key: "cat", mobile: "13800000003", nick: "Cat" },
    ],
    meetings: [{ key: "m", organiser: "ann", title: "Review", begin: "+2h", minutes: 30, invited: ["ben"] }],
  });
  const [ann, ben, cat] = [await open("13800000001"), await open("13800000002"), await open("13800000003")];
  await cat.getByText("No meeting").waitFor();
  await list(ben).getByText("Review").waitFor();

  await list(ann).getByRole("button", { name: "Join" }).click();
  await press(ann, "Join");
  await press(ann, "Open");

  await pull(ben);
  await list(ben).getByText("Proceeding").waitFor();
  await ben.getByRole("button", { name: /^Review/ }).click();
  const sheet = ben.getByRole("dialog", { name: "Meeting Information" });
  await sheet.getByText("Ann").waitFor();
  await sheet.getByRole("button", { name: "Join" }).click();
  await press(ben, "Join");
  await press(ben, "Open");

  await leave(ann);
  await list(ann).getByText("Proceeding").waitFor();
  await leave(ben);
  await list(ben).getByText("Review").waitFor();
  await expect.poll(() => list(ben).getByText("Proceeding").count()).toBe(0);
}, 120_000);
