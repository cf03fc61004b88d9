import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { type Account, findAccountBy } from "../../service/store/accounts";
import { addMeetingNow } from "../../service/testing/addMeetingNow";
import { newPerson, stopTapClock, untilStored } from "../support/browser";
import { cuttableSocket } from "../support/cuttableSocket";
import { pressBack } from "../support/pressBack";
import { seeProfile, signOut } from "../support/profile";
import { press, signIn } from "../support/signIn";
import { setStage } from "../support/stage";

const stage = setStage();

const open = () => newPerson(stage.browser, stage.service.appOrigin);
const seeHeading = (page: Page, name: string) => page.getByRole("heading", { name, exact: true }).waitFor();
const seeEntryPage = (page: Page) => page.getByRole("button", { name: "Log In", exact: true }).waitFor();

test("a user who closes the page and comes back is still signed in, until he signs out", async () => {
  const page = await open();
  await signIn(page, stage.service, "13800000001", "Anna");
  for (const tab of ["Agenda", "Contact"]) {
    await press(page, tab);
    await seeHeading(page, tab);
  }
  await press(page, "Me");
  await seeProfile(page, "Anna");

  const again = await page.context().newPage();
  await untilStored(page);
  await page.close();
  await again.goto(stage.service.appOrigin);
  await seeHeading(again, "Meeting");
  await press(again, "Me");
  await signOut(again, "Anna");
  await seeEntryPage(again);
  await again.reload();
  await seeEntryPage(again);
});

test("a user who signs in on another device is signed out here, and reads why", async () => {
  const first = await open();
  await signIn(first, stage.service, "13800000002", "Ben");
  const second = await open();
  // The toast disappears soon.
  await Promise.all([
    first.getByText("Your account is logged in on other devices").waitFor(),
    signIn(second, stage.service, "13800000002"),
  ]);
  await seeEntryPage(first);
});

test("a sign-out applies to all pages of the profile, but an open meeting continues until the user leaves it", async () => {
  const inMeeting = await open();
  await signIn(inMeeting, stage.service, "13800000005", "Emil");
  const [idle, leaving] = [await inMeeting.context().newPage(), await inMeeting.context().newPage()];
  for (const page of [idle, leaving]) {
    await page.goto(stage.service.appOrigin);
    await seeHeading(page, "Meeting");
  }
  await press(inMeeting, "Quick Start");
  await press(inMeeting, "Open");
  await press(leaving, "Me");
  await signOut(leaving, "Emil");
  for (const page of [leaving, idle]) await seeEntryPage(page);
  await press(inMeeting, "Leave meeting");
  await press(inMeeting, "End meeting");
  await seeEntryPage(inMeeting);
});

test("a user who comes back while the service is unreachable stays signed in", async () => {
  const page = await open();
  await signIn(page, stage.service, "13800000003", "Clara");
  await untilStored(page);
  await page.routeWebSocket("**/ws", (socket) => socket.close());
  await page.reload();
  await press(page, "Me");
  await seeProfile(page, "Clara");
});

test("the styles of a page override those of the kit", async () => {
  const page = await open();
  await signIn(page, stage.service, "13800000009", "Ida");
  const button = await page.getByRole("button", { name: "Quick Start" }).boundingBox();
  // The kit alone makes a button as narrow as its text, 66 pixels here.
  expect(button?.width).toBeGreaterThan(100);
});

test("a page first opened offline opens when the network is back, and a tab opens by itself", async () => {
  const page = await newPerson(stage.browser, "about:blank");
  // Without this list the app prefetches nothing.
  await page.route("**/parts-*.json", (route) => route.abort());
  await page.goto(stage.service.appOrigin);
  await signIn(page, stage.service, "13800000006", "Fay");
  const toast = page.getByText("Network is unavailable");
  const tapOffline = async (name: string) => {
    // That of the last tap.
    await toast.waitFor({ state: "detached" });
    await page.context().setOffline(true);
    await press(page, name);
    await toast.waitFor();
    await page.context().setOffline(false);
  };
  await tapOffline("Me");
  await seeProfile(page, "Fay");
  await tapOffline("Feedback");
  await press(page, "Feedback");
  await seeHeading(page, "Feedback");
});

test("meetings scheduled while the user was offline or away are in the list when he looks", async () => {
  const page = await newPerson(stage.browser, "about:blank");
  const line = await cuttableSocket(page);
  await page.goto(stage.service.appOrigin);
  await signIn(page, stage.service, "13800000007", "Gil");
  await page.getByText("No meeting").waitFor();
  await line.cut();
  const { uid } = findAccountBy(stage.service.store, { uac: 86, mobile: "13800000007" }) as Account;
  const meetings = page.getByRole("button", { name: /^Today/ });
  addMeetingNow(stage.service.store, uid);
  line.mend();
  await expect.poll(() => meetings.count()).toBe(1);
  addMeetingNow(stage.service.store, uid);
  await page.evaluate(() => document.dispatchEvent(new Event("visibilitychange")));
  await expect.poll(() => meetings.count()).toBe(2);
});

test("the second press of the back key leaves the app, not the first", async () => {
  const page = await newPerson(stage.browser, `${stage.service.siteOrigin}/download`);
  await page.goto(stage.service.appOrigin);
  await signIn(page, stage.service, "13800000004", "Dora");
  await stopTapClock(page);
  await pressBack(page);
  await page.getByText("Press again to leave").waitFor();
  await seeHeading(page, "Meeting");
  await pressBack(page);
  await page.waitForURL(/download/);
});

test("a newer version is offered, and a forced one cannot be postponed", async () => {
  const versions = [{ isForce: false }, { isForce: true }];
  const page = await newPerson(stage.browser, "about:blank");
  await page.route("**/version", (route) =>
    route.fulfill({ json: { version: "99.0.0", desc: "lang[zh]\n新闻\nlang[en]\nNews", ...versions.shift() } }),
  );
  const offer = page.getByRole("dialog").filter({ hasText: "New version detected" });
  await page.goto(stage.service.appOrigin);
  await offer.getByText("News", { exact: true }).waitFor();
  await press(page, "Not now");
  await offer.waitFor({ state: "detached" });

  await page.reload();
  await offer.waitFor();
  await page.keyboard.press("Escape");
  await offer.getByRole("button", { name: "Update now" }).waitFor();
  expect(await offer.getByRole("button").count()).toBe(1);
});
