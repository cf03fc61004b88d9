import { afterAll, expect, test, vi } from "vitest";
import { newPerson, openBrowser } from "../support/browser";
import { TestMeeting } from "../support/meeting";
import { patience } from "../support/patience";
import { startTestService } from "../support/testService";

const ends: (() => Promise<unknown>)[] = [];
afterAll(() => Promise.all(ends.map((end) => end())));

test("a page without a certificate has no devices, and still shows the others", async () => {
  const service = await startTestService({ appOrigin: "http://meetings.test:0" });
  const toService = "--host-resolver-rules=MAP meetings.test localhost";
  const trusting = `--unsafely-treat-insecure-origin-as-secure=${service.appOrigin}`;
  const browsers = await Promise.all([openBrowser(toService), openBrowser(toService, trusting)]);
  ends.push(...browsers.map((browser) => () => browser.close()), () => service.stop());
  const [watching, sending] = browsers;

  const meeting = new TestMeeting(service);
  const sender = await meeting.enter(sending);
  await sender.join();

  const page = await newPerson(watching, `${service.appOrigin}/e2e/pages/room.html`);
  expect(await page.evaluate(() => isSecureContext)).toBe(false);
  await page.waitForFunction(() => window.room);
  const { uid, token, room } = meeting.invite();
  await page.evaluate((seat) => window.room.enter(seat.uid, seat.token, seat.room), { uid, token, room });
  await page.waitForFunction(() => [...document.querySelectorAll("video")].some(({ videoWidth }) => videoWidth > 0));
  // The toast disappears soon, and another one may replace it.
  await vi.waitFor(async () => {
    await page.getByRole("button", { name: "Camera On", exact: true }).click();
    await page.getByText("Grant camera permission in system settings").first().waitFor({ timeout: 2_000 });
  }, patience);
});
