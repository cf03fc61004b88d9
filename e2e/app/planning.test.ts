import { readFile } from "node:fs/promises";
import type { Page, WebSocketRoute } from "playwright-core";
import { expect, test } from "vitest";
import { seed } from "../../service/seed";
import { newPerson } from "../support/browser";
import { press } from "../support/signIn";
import { setStage } from "../support/stage";

const stage = setStage();

/** Can hold back the service's messages. Must be installed before the page connects. */
async function slowLine(page: Page) {
  let held: (() => void)[] | undefined;
  let ends: WebSocketRoute[] = [];
  await page.routeWebSocket(/\/ws$/, (socket) => {
    const server = socket.connectToServer();
    ends = [socket, server];
    server.onMessage((message) => {
      if (held) held.push(() => socket.send(message));
      else socket.send(message);
    });
  });
  return {
    hold() {
      held = [];
    },
    release() {
      const late = held ?? [];
      held = undefined;
      for (const arrive of late) arrive();
    },
    /** Drops the held messages and the connection. The page may open another one. */
    async lose() {
      held = undefined;
      await Promise.all(ends.map((end) => end.close({ code: 4000 })));
    },
  };
}

test("a meeting is scheduled once, changed and deleted, the calendar follows, and one far ahead shows its details", async () => {
  const { accounts } = await seed(stage.service.store, {
    accounts: [{ key: "ann", mobile: "13800000001", nick: "Ann" }],
  });
  const { account = "", password = "" } = accounts.ann ?? {};
  const page = await newPerson(stage.browser, "about:blank");
  const line = await slowLine(page);
  const files: Promise<string>[] = [];
  page.on("download", async (download) => files.push(download.path().then((path) => readFile(path, "utf8"))));
  await page.goto(`${stage.service.appOrigin}/e2e/pages/onePage.html`);
  await page.evaluate(([account, password]) => window.onePage.signIn(account, password), [account, password] as const);
  const topic = page.getByRole("textbox", { name: "Topic" });
  const code = page.getByRole("textbox", { name: "Password" });
  const meetings = () => page.evaluate(() => window.onePage.meetings());

  await page.evaluate(() => window.onePage.openMyRoom());
  await expect.poll(() => topic.inputValue()).toBe("Ann's meeting room");
  await page.getByRole("switch", { name: "Password" }).click();
  await code.fill("12ab34567");
  await press(page, "Save");
  await page.getByRole("heading", { name: "Home" }).waitFor();

  line.hold();
  await page.evaluate(() => window.onePage.planMeeting());
  await topic.fill("Review");
  line.release();
  await expect.poll(() => code.inputValue()).toBe("123456");
  expect(await topic.inputValue()).toBe("Review");
  line.hold();
  await page.getByRole("button", { name: "Initiate meeting" }).dblclick();
  await page.getByRole("img", { name: "Loading" }).waitFor();
  const ordered = () => stage.service.store.rows("SELECT number FROM meetings").length;
  await expect.poll(ordered).toBe(1);
  await line.lose();
  await page.getByText("Network is unavailable").waitFor();
  await press(page, "Initiate meeting");
  await page.getByText("Schedule meeting succeed").waitFor();
  await page.getByRole("heading", { name: "Home" }).waitFor();
  expect(await meetings()).toEqual(["Review"]);

  await page.evaluate(() => window.onePage.planMeeting("Review"));
  await topic.fill("Big review");
  await press(page, "Save");
  await page.getByText("Change meeting succeed").waitFor();
  expect(await meetings()).toEqual(["Big review"]);

  await page.evaluate(() => window.onePage.planMeeting("Big review"));
  await expect.poll(() => code.inputValue()).toBe("123456");
  await press(page, "Delete");
  await page.getByRole("dialog").getByRole("button", { name: "Delete" }).click();
  await page.getByText("Meeting deleted").waitFor();
  expect(await meetings()).toEqual([]);

  await expect.poll(() => files.length).toBe(3);
  const entries = await Promise.all(files);
  const facts = entries.map((text) => [/^UID:.*/m, /^SUMMARY:.*/m, /^STATUS:.*/m].map((line) => line.exec(text)?.[0]));
  const uid = facts[0]?.[0];
  expect(uid).toMatch(/^UID:\d{9}@/);
  expect(facts).toEqual([
    [uid, "SUMMARY:Review", "STATUS:CONFIRMED"],
    [uid, "SUMMARY:Big review", "STATUS:CONFIRMED"],
    [uid, "SUMMARY:Big review", "STATUS:CANCELLED"],
  ]);

  // No list reaches the last day of the calendar.
  await page.evaluate(() => window.onePage.planMeeting());
  // The defaults would come in between.
  await expect.poll(() => code.inputValue()).toBe("123456");
  await topic.fill("Jubilee");
  await page.getByRole("button", { name: "Start time" }).click();
  await page.getByRole("listbox", { name: "Start time" }).press("End");
  await press(page, "Confirm");
  await press(page, "Initiate meeting");
  await page.getByRole("dialog", { name: "Meeting Information" }).getByText("Jubilee").waitFor();
  expect(await meetings()).toEqual([]);
});
