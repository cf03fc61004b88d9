import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { Browser } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import type { RunningService } from "../service/startService";
import { openBrowser } from "./support/browser";
import { type Colour, writeCameraFile } from "./support/cameraFile";
import { enter, type Member, openMeeting } from "./support/meeting";
import { startTestService } from "./support/testService";

const colours: Colour[] = ["red", "green", "blue"];
const folder = mkdtempSync(join(tmpdir(), "kestova-cameras-"));
let service: RunningService;
let browsers: Browser[];
let members: [Member, Member, Member];

beforeAll(async () => {
  service = await startTestService();
  browsers = await Promise.all(
    colours.map((colour) => {
      const file = join(folder, `${colour}.y4m`);
      writeCameraFile(file, colour);
      return openBrowser(`--use-file-for-fake-video-capture=${file}`);
    }),
  );
  const room = openMeeting(service);
  members = (await Promise.all(browsers.map((browser) => enter(browser, service, room)))) as typeof members;
});

afterAll(async () => {
  await Promise.all(browsers.map((browser) => browser.close()));
  await service.stop();
  rmSync(folder, { recursive: true });
});

test("three members see and hear each other", async () => {
  for (const member of members) await member.join();
  const [red, green, blue] = members;
  const uids = [green.uid, blue.uid];
  await red.page.evaluate(async (uids) => {
    const view = await window.member.openView(0);
    window.member.show(view, uids);
  }, uids);
  await red.hears("onRemoteVideoPlay", { uid: green.uid });
  await red.hears("onRemoteVideoPlay", { uid: blue.uid });
  const seen = await red.page.evaluate(() => window.member.frames.map(({ colour, left }) => `${colour} at ${left}`));
  expect(new Set(seen)).toEqual(new Set(["green at 0", "blue at 200"]));
});
