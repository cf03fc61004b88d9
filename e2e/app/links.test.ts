import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { hidePassword } from "../../protocol/meetingLink";
import { codeFor } from "../../service/testing/codeFor";
import { newPerson, untilStored } from "../support/browser";
import { seeProfile } from "../support/profile";
import { setMeetings } from "../support/setMeetings";
import { press, signIn } from "../support/signIn";
import { setStage } from "../support/stage";
import { testFacts } from "../support/testSettings";

const stage = setStage();
const meetings = setMeetings(stage);

/** Opens the app as people do: from the page of an invitation. */
async function follow(page: Page, key: keyof typeof meetings): Promise<void> {
  const { meetingid, password } = meetings[key];
  const pwd = password && hidePassword(password, testFacts.linkKey);
  await page.goto(
    `${stage.service.siteOrigin}/meeting-share?meetingid=${meetingid}&pwd=${pwd}&nickname=Ann&lang=en_US`,
  );
  await page.getByRole("link", { name: "Join the meeting" }).click();
}

/** The question covers everything else. */
async function giveName(page: Page, name: string): Promise<void> {
  await page.getByRole("textbox", { name: "Enter Screen Name" }).fill(name);
  await press(page, "Confirm");
}

/** The first reload finds no network. */
async function reloadInTunnel(page: Page): Promise<void> {
  await page.context().setOffline(true);
  await expect(page.reload()).rejects.toThrow("ERR_INTERNET_DISCONNECTED");
  await page.context().setOffline(false);
  await page.reload();
}

/** The app's scripts do not arrive, and the page offers to try again. */
async function tryAgain(page: Page, open: () => Promise<unknown>): Promise<void> {
  await page.route(/\.js$/, (route) => route.abort());
  await open();
  await page.unroute(/\.js$/);
  // It appears after 15 s.
  await page.locator("a", { hasText: "Try again" }).dispatchEvent("click");
}

const enters = (page: Page, title: string) => page.getByRole("heading", { name: title }).waitFor();

async function openChat(page: Page): Promise<void> {
  await press(page, "More");
  await press(page, "Chat");
}

test("an invitation brings a guest into its meeting, and a reload brings him and his chat back", async () => {
  const page = await newPerson(stage.browser, "about:blank");
  await follow(page, "secret");
  await page.getByRole("button", { name: "Agree", exact: true }).waitFor();
  await reloadInTunnel(page);
  await press(page, "Agree");
  await press(page, "Fast Join");
  await giveName(page, "Gus");
  await enters(page, "Secret plans");
  await openChat(page);
  await page.getByRole("textbox", { name: "Message" }).fill("Hello");
  await press(page, "Send");
  const line = page.getByRole("list", { name: "Chat" }).getByText("Hello");
  await line.waitFor();

  await page.reload();
  await page.reload();
  await enters(page, "Secret plans");
  await reloadInTunnel(page);
  await enters(page, "Secret plans");
  await tryAgain(page, () => page.reload());
  await page.getByRole("article", { name: "Gus" }).waitFor();
  await openChat(page);
  await line.waitFor();

  // Whoever opens the app anew in this tab may be somebody else.
  await page.goto(stage.service.appOrigin);
  await press(page, "Fast Join");
  const meetingId = page.getByRole("textbox", { name: "Meeting ID" });
  await meetingId.waitFor();
  await follow(page, "open");
  await page.getByRole("button", { name: "Fast Join" }).waitFor();
  await page.goto(stage.service.appOrigin);
  await press(page, "Fast Join");
  await meetingId.waitFor();
});

test("a guest stays in his meeting when somebody signs in in another tab, who gets the guest's tab later", async () => {
  const page = await newPerson(stage.browser, stage.service.appOrigin);
  const guests = await page.context().newPage();
  await follow(guests, "open");
  await press(guests, "Agree");
  await press(guests, "Fast Join");
  await giveName(guests, "Gus");
  await signIn(page, stage.service, "13800000002", "Ben");

  await guests.reload();
  await guests.getByRole("article", { name: "Gus" }).waitFor();
  await press(guests, "Leave meeting");
  await press(guests, "Confirm");
  await page.reload();
  for (const tab of [guests, page]) {
    await press(tab, "Me");
    await seeProfile(tab, "Ben");
  }
});

test("a new user enters his name and is in the meeting, and neither a reload nor another tab removes him", async () => {
  const page = await newPerson(stage.browser, "about:blank");
  await follow(page, "secret");
  await press(page, "Agree");
  await press(page, "Log In");
  const phone = page.getByPlaceholder("Enter phone number");
  await phone.fill("13800000001");
  await press(page, "Get code");
  const sent = () => codeFor(stage.service.dataFolder, "008613800000001");
  await expect.poll(sent).toBeTruthy();
  // He has read the code in another app, and the phone has closed the tab meanwhile.
  await untilStored(page);
  await page.reload();
  await press(page, "Log In");
  await phone.fill("13800000001");
  await page.getByPlaceholder("Enter code").fill(sent() as string);
  await page.getByRole("tabpanel", { name: "SMS login" }).getByRole("button", { name: "Log In" }).click();
  await page.getByRole("textbox", { name: "Enter Screen Name" }).waitFor();
  await untilStored(page);
  await page.reload();
  await giveName(page, "Anna");
  await enters(page, "Secret plans");
  await press(page, "Anna: More");
  await press(page, "Screen Name");
  await giveName(page, "Anna, Sales");
  const renamed = page.getByRole("article", { name: "Anna, Sales" });
  await renamed.waitFor();
  await page.reload();
  await enters(page, "Secret plans");
  await renamed.waitFor();

  const other = await page.context().newPage();
  for (const [key, message] of [
    ["secret", "Already in meeting"],
    ["open", "Leave the meeting and rejoin again"],
  ] as const) {
    await follow(other, key);
    await other.getByRole("dialog", { name: message }).waitFor();
  }
  await page.close();
  await follow(other, "open");
  await enters(other, "Monday");
});

test("an invitation to the app opens the share sheet within the tap, or else is copied", async () => {
  const page = await newPerson(stage.browser, "about:blank", { permissions: ["clipboard-read", "clipboard-write"] });
  const poster = `${stage.service.appOrigin}/e2e/pages/kit.html?page=invite`;
  await page.goto(poster);
  await press(page, "WeChat");
  await page.getByText("Information copied").waitFor();
  const copied = await page.evaluate(() => navigator.clipboard.readText());

  await page.addInitScript(() => {
    const share = async (data: ShareData) => {
      if (!navigator.userActivation.isActive) throw new DOMException("No tap", "NotAllowedError");
      document.title = data.url ?? "";
    };
    Object.assign(navigator, { share });
  });
  await page.goto(poster);
  await press(page, "QQ");
  await page.getByText("Share succeed").waitFor();
  const shared = await page.title();
  expect(copied.split("\n").at(-1)?.split("=")[0]).toBe(shared.split("=")[0]);

  // The link to the app still names the user who shared it.
  await page.goto(shared);
  const address = await page.getByRole("link", { name: "Open Kestova" }).getAttribute("href");
  expect(atob(new URL(address ?? "").searchParams.get("shareid") ?? "")).toContain("/share?shareuid=0&sharechannel=4&");
});

test("another name of the app leads to its own address with the whole link, but not for ever", async () => {
  const { appOrigin } = stage.service;
  const other = appOrigin.replace("localhost", "www.localhost");
  const page = await newPerson(stage.browser, "about:blank");
  const visited: string[] = [];
  page.on("framenavigated", (frame) => visited.push(frame.url()));
  await page.goto(`${other}/?profile=second#here`);
  await page.getByRole("button", { name: "Agree", exact: true }).waitFor();
  expect(visited.slice(0, 2)).toEqual([`${other}/?profile=second#here`, `${appOrigin}/?profile=second#here`]);

  const onBadLine = await newPerson(stage.browser, "about:blank");
  await tryAgain(onBadLine, () => onBadLine.goto(other));
  await onBadLine.waitForURL(`${appOrigin}/`);

  const answer = { status: 302, headers: { location: `${other}/` } };
  for (const storage of ["sessionStorage", "no storage"]) {
    const sendsBack = await newPerson(stage.browser, "about:blank");
    if (storage === "no storage") await sendsBack.addInitScript("delete window.sessionStorage");
    await sendsBack.route(`${appOrigin}/`, (route) => route.fulfill(answer));
    await sendsBack.goto(other);
    await sendsBack.getByRole("button", { name: "Agree", exact: true }).waitFor();
  }
});
