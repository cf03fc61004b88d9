import type { Page } from "playwright-core";
import { beforeAll, expect, test } from "vitest";
import { type Seeded, seed } from "../../service/seed";
import { newPerson } from "../support/browser";
import { setStage } from "../support/stage";

const stage = setStage();
let seeded: Seeded;

beforeAll(async () => {
  seeded = await seed(stage.service.store, {
    accounts: [
      { key: "ada", email: "ada@example.org" },
      { key: "bo", email: "bo@example.org" },
    ],
    meetings: [{ key: "today", organiser: "ada", title: "Today", begin: "+0m", minutes: 60, password: true }],
  });
});

async function signIn(key: "ada" | "bo"): Promise<Page> {
  const page = await newPerson(stage.browser, `${stage.service.appOrigin}/e2e/pages/bridges.html`);
  const { account = "", password = "" } = seeded.accounts[key] ?? {};
  await page.evaluate(([account, password]) => window.person.signIn(account, password), [account, password] as const);
  return page;
}

const hears = (page: Page, line: string) => page.waitForFunction((line) => window.person.heard.includes(line), line);

test("two people meet, see each other, talk and leave, through the bridges alone", async () => {
  const { meetingid = "", password = "" } = seeded.meetings.today ?? {};
  const [ada, bo] = [seeded.accounts.ada?.uid ?? "", seeded.accounts.bo?.uid ?? ""];
  const adasPage = await signIn("ada");
  await adasPage.evaluate(([room, word]) => window.person.enter(room, word), [meetingid, password] as const);
  const bosPage = await signIn("bo");
  const locked = bosPage.evaluate((room) => window.person.enter(room, "wrong"), meetingid);
  await expect(locked).rejects.toThrow("10003");
  await bosPage.evaluate(([room, word]) => window.person.enter(room, word), [meetingid, password] as const);
  await hears(adasPage, `${bo} came`);

  await adasPage.evaluate((uid) => window.person.watch(uid), bo);
  await hears(adasPage, `${bo} is seen`);
  const video = await adasPage.locator("video").first().elementHandle();
  await adasPage.getByRole("button", { name: "Change the size" }).click();
  const isSame = await adasPage.evaluate((before) => before === document.querySelector("video"), video);
  expect(isSame).toBe(true);

  await adasPage.evaluate(() => window.person.say("hello"));
  await hears(bosPage, `${ada} says hello`);

  await bosPage.evaluate(() => window.person.leave());
  await hears(bosPage, "left");
  await hears(adasPage, `${bo} left`);
  await hears(adasPage, `${bo} is gone`);
});

test("feedback arrives readable at the service, with the logs", async () => {
  const page = await signIn("ada");
  expect(await page.evaluate(() => window.person.sendFeedback("很好 👍"))).toBe(true);
  const [kept] = stage.service.store.rows<{ report: string; archive: string }>("SELECT report, archive FROM feedback");
  expect(JSON.parse(kept?.report ?? "")).toMatchObject({
    appId: "kestova-portix",
    sign: "",
    data: {
      reportType: "UFB",
      uid: seeded.accounts.ada?.uid,
      feedback: "很好 👍",
      productVer: "1.0.0",
      phoneType: "Android",
    },
  });
  expect(kept?.archive).toMatch(/\.zip$/);
});
