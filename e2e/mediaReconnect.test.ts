import type { Browser, Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { openBrowser } from "./support/browser";
import { type Member, TestMeeting } from "./support/meeting";
import { startTestService, type TestService } from "./support/testService";

let service: TestService;
let browser: Browser;
let members: Member[];

beforeAll(async () => {
  [service, browser] = await Promise.all([startTestService(), openBrowser()]);
  const meeting = new TestMeeting(service);
  members = [await meeting.enter(browser), await meeting.enter(browser)];
  for (const member of members) {
    await member.page.evaluate(() => window.member.watchFrames());
    await member.join();
  }
  for (const member of members) {
    const others = members.filter((other) => other !== member).map(({ uid }) => uid);
    await member.page.evaluate((uids) => window.member.show([uids]), others);
    for (const uid of others) await member.hears("onRemoteVideoPlay", { uid });
  }
});

afterAll(async () => {
  await browser.close();
  await service.stop();
});

async function cutOff(page: Page): Promise<void> {
  await page.evaluate(() => window.member.setOffline(true));
  await page.waitForTimeout(5000);
  await page.evaluate(() => window.member.setOffline(false));
}

test.each<[string, (pages: Page[]) => unknown]>([
  ["a way to the service that was lost for 5 s", (pages) => Promise.all(pages.map(cutOff))],
  ["a connection that ended on one side", ([page]) => page?.evaluate(() => window.member.peers.at(-1)?.close())],
  ["a restart of the service", () => service.restart()],
])("pictures come again after %s, and nobody seems to have left", async (_, disturb) => {
  const pages = members.map(({ page }) => page);
  const starts = await Promise.all(pages.map((page) => page.evaluate(() => performance.now())));
  await disturb(pages);
  for (const [index, page] of pages.entries()) {
    const start = starts[index] ?? 0;
    // The app hears it again: its records of the members are new, or the picture had stopped.
    const isBack = (since: number) =>
      window.member.heard.some(({ name, at }) => name === "onRemoteVideoPlay" && at > since) &&
      performance.now() - (window.member.frames.at(-1)?.at ?? 0) < 500;
    await page.waitForFunction(isBack, start, { timeout: 25_000 });
    const told = await page.evaluate((since) => window.member.heard.filter(({ at }) => at > since), start);
    expect(told.filter(({ name }) => /User|Stopped/.test(name))).toEqual([]);
  }
});
