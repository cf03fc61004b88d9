import { readFile } from "node:fs/promises";
import type { Page } from "playwright-core";
import { beforeAll, expect, test } from "vitest";
import { UserGroup } from "../../protocol/catalogue";
import { seed } from "../../service/seed";
import { TestClient } from "../../service/testing/TestClient";
import { newPerson, untilStored } from "../support/browser";
import { setStage } from "../support/stage";

const stage = setStage();
let address: string;

beforeAll(async () => {
  address = `${stage.service.appOrigin}/e2e/pages/channels.html`;
});

function call(page: Page, channel: string, method: string, args: unknown = null): Promise<unknown> {
  return page.evaluate(([channel, method, args]) => window.channels.methodChannel(channel).invoke(method, args), [
    channel,
    method,
    args,
  ] as [string, string, unknown]);
}

test("the link that opened the page is returned once, and is removed from the address bar with its password", async () => {
  const page = await newPerson(
    stage.browser,
    `${address}?meetingid=123456789&pwd=secret&channel=poster&profile=second`,
  );
  expect(page.url()).toBe(`${address}?profile=second`);
  expect(await call(page, "kestova_deeplink", "initialLink")).toContain("meetingid=123456789&pwd=secret");
  expect(await call(page, "kestova_deeplink", "initialLink")).toBeNull();
  expect(await call(page, "kestova_deeplink", "getChannel")).toBe("poster");
  await untilStored(page);
  await page.goto(`${address}?profile=second&channel=another`);
  expect(await call(page, "kestova_deeplink", "getChannel")).toBe("poster");
});

test("the log is stored in files, oldest first", async () => {
  const page = await newPerson(stage.browser, address);
  await call(page, "portixlogger", "info", { tag: "Room", msg: "one" });
  await call(page, "portixlogger", "error", { tag: "", msg: "two" });
  const [file] = (await call(page, "portixlogger", "logFiles")) as string[];
  await page.goto(`${stage.service.appOrigin}/e2e/pages/phone.html`);
  const text = await page.evaluate((file) => window.phone.files.readText(file), file as string);
  expect(text).toMatch(/^\S+Z I \[Room\] one\n\S+Z E two\n$/);
});

test("a meeting is saved as a calendar file, whose repeats keep their hour in the meeting's zone", async () => {
  const page = await newPerson(stage.browser, address, { timezoneId: "America/New_York" });
  const download = page.waitForEvent("download");
  await call(page, "kv_local_plugin", "addCalendarNote", {
    title: "Plans; and more",
    startTime: "2026-01-31 02:00:00",
    endTime: "2026-01-31 03:00:00",
    timeZone: "Europe/Berlin",
    note: "Join: https://example.org/meeting-share?meetingid=123456789&pwd=x\nSee you",
    cycleType: 4,
  });
  const text = await readFile(await (await download).path(), "utf8");
  expect((await download).suggestedFilename()).toBe("123456789.ics");
  expect(text.split("\r\n")).toEqual(
    expect.arrayContaining([
      "UID:123456789@kestova",
      "TZID:Europe/Berlin",
      "DTSTART;TZID=Europe/Berlin:20260131T020000",
      "DTEND;TZID=Europe/Berlin:20260131T030000",
      "RRULE:FREQ=MONTHLY;BYMONTHDAY=-1",
      "SUMMARY:Plans\\; and more",
    ]),
  );
});

test("a picture is stored for an authorised user, and its address returned; a refusal is an error", async () => {
  const { accounts } = await seed(stage.service.store, { accounts: [{ key: "ann", mobile: "13800000001" }] });
  const ann = await TestClient.open(stage.service.appOrigin, "phone");
  const { account, password, uid } = accounts.ann as (typeof accounts)[string];
  await ann.call("portix_acctra", "accountLogin", { account, password });
  ann.uid = uid;
  const { token } = await ann.ask(UserGroup.vmtgCreateBlobixToken, { filename: "a.png", bucket: "kestova" });
  ann.socket.close();

  const page = await newPerson(stage.browser, address);
  const upload = (token: string) =>
    page.evaluate((token) => {
      const beginning = "\x89PNG\r\n\x1a\n\0\0\0\rIHDR\0\0\0\x01\0\0\0\x01";
      const picture = Uint8Array.from(beginning, (letter) => letter.charCodeAt(0));
      const named = { kUploadImageFileName: "a.png", kUploadImageBucket: "kestova", kUploadImageToken: token };
      const call = window.channels.methodChannel("portixblobix");
      return call.invoke("uploadImage", { ...named, kUploadImageData: picture }).catch((error) => error.name);
    }, token);
  expect(await upload("made up")).toBe("PlatformError");
  expect(await upload(token)).toBe(`${stage.service.appOrigin}/kestova/a.png`);
});

test("only the product's own web pages run the app's scripts, and no page changes the app's history", async () => {
  const page = await newPerson(stage.browser, address);
  const show = (initialUrl: string) =>
    page.evaluate((initialUrl) => {
      const { openView, methodChannel } = window.channels;
      const box = document.body.appendChild(document.createElement("div"));
      return new Promise<string>((resolve) => {
        openView({ type: "kestova_webview", box, params: { initialUrl, javascriptChannelNames: [] } }, (id) => {
          const channel = `kestova_webview_${id}`;
          methodChannel(channel).onCall((method) => {
            if (method === "onPageFinished") resolve(channel);
          });
        });
      });
    }, initialUrl);

  const own = await show(`${stage.service.siteOrigin}/licence?lang=en_US`);
  expect(await call(page, own, "evaluateJavascript", "document.title")).toBe('"Privacy Policy"');
  const entries = await page.evaluate(() => history.length);
  const follow = `document.body.innerHTML = '<a href="/download?lang=en_US">on</a>'; document.querySelector("a").click()`;
  await call(page, own, "evaluateJavascript", follow);
  await expect.poll(() => call(page, own, "canGoBack")).toBe(true);
  expect(await page.evaluate(() => history.length)).toBe(entries);
  await call(page, own, "goBack");
  await expect.poll(() => call(page, own, "evaluateJavascript", "document.title")).toBe('"Privacy Policy"');

  const foreign = await show(address);
  expect(await call(page, foreign, "evaluateJavascript", "document.title")).toBe("");
});
