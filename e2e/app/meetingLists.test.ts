import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { type Seeded, seed } from "../../service/seed";
import { beginStay, endStay } from "../../service/store/attendance";
import { newPerson } from "../support/browser";
import { press, signIn } from "../support/signIn";
import { setStage } from "../support/stage";

const stage = setStage();

type Person = Seeded["accounts"][string];
type Meeting = Seeded["meetings"][string];

async function open(phone: string, options = {}): Promise<Page> {
  const page = await newPerson(stage.browser, stage.service.appOrigin, options);
  await signIn(page, stage.service, phone);
  return page;
}

const list = (page: Page) => page.getByRole("list", { name: "Meeting agenda" });

/** Like a finger that pulls the list down. */
async function pull(page: Page): Promise<void> {
  await page.getByRole("button", { name: "Quick Start" }).focus();
  await page.keyboard.press("PageUp");
}

/** Continues from the page that asks for the name and the devices. */
async function enter(page: Page): Promise<void> {
  await page.getByRole("textbox", { name: "Screen Name" }).waitFor();
  await press(page, "Join");
  await press(page, "Open");
}

/** The host chooses between leaving and ending the meeting. */
async function leave(page: Page, answer: string): Promise<void> {
  await press(page, "Leave meeting");
  await press(page, answer);
}

test("one user schedules a meeting, one is invited, one knows nothing; in the end the meeting is empty", async () => {
  await seed(stage.service.store, {
    accounts: [
      { key: "ann", mobile: "13800000001", nick: "Ann" },
      { key: "ben", mobile: "13800000002", nick: "Ben" },
      { key: "cat", mobile: "13800000003", nick: "Cat" },
    ],
    meetings: [
      { key: "m", organiser: "ann", title: "Review", begin: "+2h", minutes: 30, invited: ["ben"] },
      { key: "weekly", organiser: "ben", title: "Standup", begin: "+3h", minutes: 30, cycle: "week" },
    ],
  });
  const [ann, ben, cat] = [await open("13800000001"), await open("13800000002"), await open("13800000003")];
  await cat.getByText("No meeting").waitFor();
  const sheetOf = async (page: Page) => {
    await page.getByRole("button", { name: /^Review/ }).click();
    return page.getByRole("dialog", { name: "Meeting Information" });
  };
  await (await sheetOf(ann)).getByRole("button", { name: "Edit" }).waitFor();
  await ann.keyboard.press("Escape");
  const invitation = await sheetOf(ben);
  await invitation.getByText("Ann").waitFor();
  expect(await invitation.getByRole("button", { name: "Edit" }).count()).toBe(0);
  await ben.keyboard.press("Escape");

  await list(ann).getByRole("button", { name: "Join" }).click();
  await enter(ann);

  await pull(ben);
  await list(ben).getByText("Proceeding").waitFor();
  await (await sheetOf(ben)).getByRole("button", { name: "Join" }).click();
  await enter(ben);

  await leave(ben, "Confirm");
  await list(ben).getByText("Proceeding").waitFor();
  await press(ben, "Recent");
  await press(ben, "Periodic");
  await expect.poll(() => list(ben).getByText("Review").count()).toBe(0);
  await list(ben).getByText("Standup").waitFor();
  await leave(ann, "Leave");
  await list(ann).getByText("Review").waitFor();
  await expect.poll(() => list(ann).getByText("Proceeding").count()).toBe(0);
});

test("a new colleague abroad sees an invitation while she looks at her list, and joins without the password", async () => {
  const [name, mobile] = ["Maximiliane Hohenfels", "+4915112345678"];
  await seed(stage.service.store, {
    accounts: [{ key: "fay", mobile: "13800000006", nick: "Fay" }],
    companies: [
      {
        key: "new",
        name: "Example Ltd",
        members: [
          { name: "Fay", account: "fay" },
          { name, mobile },
        ],
      },
    ],
    meetings: [{ key: "secret", organiser: "fay", title: "Secret plans", begin: "+1m", minutes: 60, password: true }],
  });
  const fay = await open("13800000006");
  const max = await newPerson(stage.browser, stage.service.appOrigin, { locale: "de-DE" });
  await signIn(max, stage.service, mobile, name);
  await max.getByText("No meeting").waitFor();

  await fay.getByRole("button", { name: /^Secret plans/ }).click();
  await fay.getByRole("button", { name: /^Invite from Contact/ }).click();
  await press(fay, "+ Invite");
  await fay.getByRole("checkbox", { name }).click();
  await press(fay, "Add（1）");
  await press(fay, "Confirm（2）");
  await fay.getByText("Successfully invited").waitFor();

  await list(max).getByRole("button", { name: "Join" }).click();
  await enter(max);
  await max.getByRole("heading", { name: "Secret plans" }).waitFor();
  await max.getByRole("article", { name }).waitFor();
});

test("an invitation that the browser cannot copy can be copied by hand", async () => {
  await seed(stage.service.store, {
    accounts: [{ key: "eve", mobile: "13800000005", nick: "Eve" }],
    meetings: [{ key: "shared", organiser: "eve", title: "Plans", begin: "+2h", minutes: 30 }],
  });
  const page = await open("13800000005");
  await page.evaluate(() => {
    navigator.clipboard.writeText = () => Promise.reject(new DOMException("", "NotAllowedError"));
  });
  await list(page).getByRole("button", { name: "Invite" }).click();
  await press(page, "Copy");
  const dialog = page.getByRole("dialog", { name: "Meeting invitation" });
  await dialog.getByRole("button", { name: "Copy" }).click();
  await expect.poll(() => page.evaluate(() => String(getSelection()))).toContain("Topic：Plans");
  expect(await dialog.isVisible()).toBe(true);
});

test("a member finds in the history when he joined and left", async () => {
  const { store, appOrigin } = stage.service;
  const { accounts, meetings } = await seed(store, {
    accounts: [{ key: "dan", mobile: "13800000004", nick: "Dan" }],
    meetings: [{ key: "past", organiser: "dan", title: "Review", begin: "+2h", minutes: 30 }],
  });
  const [{ uid, account, password }, { meetingid }] = [accounts.dan, meetings.past] as [Person, Meeting];
  const midnight = Date.parse("2026-01-01T00:00:00+08:00");
  beginStay(store, meetingid, uid, midnight);
  endStay(store, meetingid, uid, midnight + 3_725_000);
  const page = await newPerson(stage.browser, `${appOrigin}/e2e/pages/onePage.html`);
  await page.evaluate(([account, password]) => window.onePage.signIn(account, password), [account, password] as const);
  await page.evaluate((meetingid) => window.onePage.showRecord(meetingid, "Review"), meetingid);
  const sheet = page.getByRole("dialog", { name: "Meeting Information" });
  await sheet.getByText("2026/01/0100:00 - 01:021 hour 2 minutes").waitFor();
});
