import type { BrowserContext } from "playwright-core";
import { expect, test } from "vitest";
import { newPerson } from "../support/browser";
import { signIn } from "../support/signIn";
import { setStage } from "../support/stage";

const stage = setStage();

/** The parts that a new tab requests although the app's main script never arrives. */
async function requestedAhead(context: BrowserContext, search = ""): Promise<() => string[]> {
  const page = await context.newPage();
  const names: string[] = [];
  page.on("request", (request) => names.push(request.url()));
  await page.route(/\/index-[^/]*\.js$/, () => {});
  await page.goto(`${stage.service.appOrigin}/${search}`, { waitUntil: "commit" });
  return () => ["KVMeetingIndexWidget", "openRoom"].filter((part) => names.some((name) => name.includes(`/${part}-`)));
}

test("the page of a signed-in user is requested together with the app's main script, but not for a stranger", async () => {
  const page = await newPerson(stage.browser, stage.service.appOrigin);
  const forStranger = await requestedAhead(page.context());
  await signIn(page, stage.service, "13800000001", "Anna");
  const forHome = await requestedAhead(page.context());
  await expect.poll(forHome).toEqual(["KVMeetingIndexWidget"]);
  const forLink = await requestedAhead(page.context(), "?meetingid=123456789&pwd=");
  await expect.poll(forLink).toEqual(["openRoom"]);
  expect(forStranger()).toEqual([]);
});

test("a browser that loads pages ahead gets the app only when the user opens it", async () => {
  const { appOrigin } = stage.service;
  const ahead = await fetch(appOrigin, { headers: { "Sec-Purpose": "prefetch;prerender" } });
  expect([ahead.status, (await fetch(appOrigin)).status]).toEqual([503, 200]);
});
