/*
 * Measures what a phone user waits for when the way to the app is slow. The app's host is mapped
 * to a `slowLine` proxy, and the times are taken inside the page, so Playwright's own messages
 * don't add to them. The first test walks several users through signing in, a quick start and the
 * whiteboard, and a guest through a meeting link, and reports round trips. The second opens the
 * home page with an empty cache and compares it with a stranger's first page on the same line.
 * Pauses before several taps let the app finish loading what it fetches ahead.
 */
import type { BrowserContext, Locator, Page } from "playwright-core";
import { expect, test } from "vitest";
import { newPerson, openBrowser } from "../e2e/support/browser";
import { press, signIn } from "../e2e/support/signIn";
import { setStage } from "../e2e/support/stage";
import { type Seed, seed } from "../service/seed";
import { codeFor } from "../service/testing/codeFor";
import { middle, report } from "./measure";
import { slowLine } from "./support/slowLine";

const stage = setStage();
const rounds = 5;
/** In milliseconds: how long a phone waits for each answer. */
const roundTrip = 100;

/** Opens a browser whose way to the app is as long as a phone's. */
async function openSlowBrowser(delay: number, kbitPerSecond?: number) {
  const { host, port } = new URL(stage.service.appOrigin);
  // The delay applies to each direction. The bandwidth limits only the way to the browser, and
  // without `kbitPerSecond` there is no limit.
  const proxy = await slowLine(Number(port), delay, kbitPerSecond);
  return openBrowser("--disable-3d-apis", `--host-resolver-rules=MAP ${host} localhost:${proxy}`);
}

/** The time from a tap until the page shows an element that matches `there`, and none that matches `gone`. */
function timeFrom(button: Locator, there: string, gone = "never"): Promise<number> {
  // `gone` defaults to a selector for an element named `never`, which no page here is expected to
  // have, so by default only `there` decides.
  return button.evaluate(
    async (button: HTMLElement, [there, gone]) => {
      const start = performance.now();
      button.click();
      // Looks every 2 ms, so the result can be a little late. For the whiteboard, a canvas is not
      // enough while the loading sign is still there.
      while (!document.querySelector(there) || document.querySelector(gone))
        await new Promise((resolve) => setTimeout(resolve, 2));
      return performance.now() - start;
    },
    [there, gone] as const,
  );
}

/** The last one with this name: the room's members have buttons, too. */
const button = (page: Page | Locator, name: string) => page.getByRole("button", { name, exact: true }).last();

const room = "article";
/** A picture on the first home tab. */
const homeTab = 'img[src*="/home_"]';

test("what users wait for on a slow line, in round trips", async () => {
  const { service } = stage;
  // One phone number for each round, from 13800000010 to 13800000014, so every sign-in is by
  // another account.
  const phones = Array.from({ length: rounds }, (_, round) => `1380000001${round}`);
  const accounts = phones.map((mobile) => ({ key: mobile, mobile, nick: "Anna" })) satisfies Seed["accounts"];
  const open = { key: "open", organiser: phones[0] as string, title: "Monday", begin: "+0m", minutes: 60 };
  const { meetings } = await seed(service.store, { accounts, meetings: [open] });
  // Half of the round trip, since the proxy delays both directions.
  const browser = await openSlowBrowser(roundTrip / 2);
  const times = { signIn: [] as number[], start: [] as number[], board: [] as number[], link: [] as number[] };

  for (const phone of phones) {
    const page = await newPerson(browser, service.appOrigin);
    await press(page, "Agree");
    await press(page, "Log In");
    await page.getByPlaceholder("Enter phone number").fill(phone);
    await press(page, "Get code");
    const sent = () => codeFor(service.dataFolder, `0086${phone}`);
    // The code is read from the service's data folder, where it turns up some time after the tap.
    await expect.poll(sent).toBeTruthy();
    await page.getByPlaceholder("Enter code").fill(sent() as string);
    // People need longer to read the code. Meanwhile the app fetches its parts.
    await page.waitForTimeout(3000);
    // Searched within the tab panel, so that another "Log In" on the page can't be taken for it.
    times.signIn.push(await timeFrom(button(page.getByRole("tabpanel", { name: "SMS login" }), "Log In"), homeTab));
    await page.waitForTimeout(2000);
    times.start.push(await timeFrom(button(page, "Quick Start"), room));
    await press(page, "Don't open");
    await button(page, "More").click();
    times.board.push(await timeFrom(button(page, "Whiteboard"), "canvas", '[role="status"][aria-label="Loading"]'));
    await page.context().close();

    // A new person has no sign-in of the user before, so the link is opened as a guest's.
    const guest = await newPerson(browser, `${service.appOrigin}/?meetingid=${meetings.open?.meetingid}&pwd=`);
    await press(guest, "Agree");
    await guest.waitForTimeout(3000);
    times.link.push(await timeFrom(button(guest, "Fast Join"), room));
    await guest.context().close();
  }
  await browser.close();
  const compare = (name: string, ours: readonly number[], aim: number) =>
    report(name, { ours: middle(ours), baseline: roundTrip, unit: "ms", aim });
  compare("From a sign-in to the home tab", times.signIn, 4);
  compare("From a quick start to the room", times.start, 5);
  compare("From opening a whiteboard to drawing", times.board, 6);
  compare("From a guest's tap to the room", times.link, 14);
});

/** Opens the app in a new tab with an empty cache. Returns the milliseconds until the page shows the element. */
async function timeToOpen(context: BrowserContext, there: string): Promise<number> {
  const page = await context.newPage();
  const browser = await context.newCDPSession(page);
  // Only the cache is emptied. Cookies and storage stay, so a signed-in user is still signed in.
  await browser.send("Network.clearBrowserCache");
  // Returns as soon as the answer begins to arrive, so that the search below starts while the page
  // is still loading.
  await page.goto(stage.service.appOrigin, { waitUntil: "commit" });
  const time = await page.evaluate(async (there) => {
    while (!document.querySelector(there)) await new Promise((resolve) => setTimeout(resolve, 2));
    // Counts from the start of this page's navigation, so the time before the search began is
    // included.
    return performance.now();
  }, there);
  await page.close();
  return time;
}

test("the home page of a signed-in user on a phone's line, against a stranger's first page", async () => {
  // A round trip takes 150 ms here. 1,600 kbit per second are 1,600 bits per millisecond, so a
  // packet of 1,400 bytes occupies the line for 7 ms.
  const browser = await openSlowBrowser(75, 1600);
  const [user, stranger] = [
    await newPerson(browser, stage.service.appOrigin),
    await newPerson(browser, stage.service.appOrigin),
  ];
  // The sign-in must come before the rounds. It lives in the user's context, and each round opens
  // its new tab there.
  await signIn(user, stage.service, "13800000020", "Anna");
  const ours: number[] = [];
  const baseline: number[] = [];
  for (let round = 0; round < rounds; round += 1) {
    // Both are measured in each round, so a busy spell of the machine is likely to affect both.
    ours.push(await timeToOpen(user.context(), homeTab));
    baseline.push(await timeToOpen(stranger.context(), "#app button"));
  }
  await browser.close();
  report("Home page", { ours: middle(ours), baseline: middle(baseline), unit: "ms", aim: 1.5 });
});
