import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { hidePassword } from "../../protocol/meetingLink";
import { newPerson } from "../support/browser";
import { setMeetings } from "../support/setMeetings";
import { press, signIn } from "../support/signIn";
import { setStage } from "../support/stage";
import { testFacts } from "../support/testSettings";

const stage = setStage();
const meetings = setMeetings(stage);

const open = (options = {}) => newPerson(stage.browser, stage.service.appOrigin, options);
const reads = (page: Page, text: string) => page.getByText(text, { exact: true }).waitFor();
const numberField = (page: Page) => page.getByRole("textbox", { name: "Meeting ID" });

test("a user who enters a wrong number or password reads why, and his number is still there", async () => {
  const page = await open({ viewport: { width: 568, height: 320 } });
  await signIn(page, stage.service, "13800000001", "Anna");
  await press(page, "Join Meeting");
  await numberField(page).fill("4711");
  await press(page, "Join");
  const refusal = page.getByText("Meeting ended or doesn't exist. Please check and try again");
  // Also on a small phone held sideways.
  await expect.poll(() => refusal.evaluate((text) => text.getBoundingClientRect().bottom)).toBeLessThan(320);

  const { meetingid, password } = meetings.secret;
  await numberField(page).fill(meetingid);
  await press(page, "Join");
  const dialog = page.getByRole("dialog", { name: "Password required" });
  await dialog.getByRole("textbox").fill(password === "000000" ? "000001" : "000000");
  await dialog.getByRole("button", { name: "Join" }).click();
  await reads(page, "Invalid password");

  await press(page, "Join Meeting");
  await expect.poll(() => numberField(page).inputValue()).toBe(meetingid);
  // The caret is at its end.
  await page.keyboard.press("Backspace");
  expect(await numberField(page).inputValue()).toBe(meetingid.slice(0, -1));
  await page.keyboard.type(meetingid.slice(-1));
  await press(page, "Join");
  await dialog.getByRole("textbox").fill(`${password}7`);
  await page.keyboard.press("Enter");
  await press(page, "Don't open");
  await page.getByRole("heading", { name: "Secret plans" }).waitFor();

  // Leaving leads to the home page, not back to the page with the number.
  await press(page, "Leave meeting");
  await press(page, "Confirm");
  await page.getByRole("button", { name: "Join Meeting" }).waitFor();
});

test("a user who pastes an invitation over the last number joins with the password in it", async () => {
  const page = await open();
  await press(page, "Agree");
  await press(page, "Fast Join");
  await page.getByRole("textbox", { name: "Screen Name" }).fill("Gus");
  await numberField(page).fill("987654321");
  await numberField(page).press("End");
  const { meetingid, password } = meetings.secret;
  const link = `?meetingid=${meetingid}&pwd=${hidePassword(password, testFacts.linkKey)}&starttime=1893456000000`;
  await page.keyboard.insertText(
    `Join my meeting\nhttps://site.example/meeting-share${link}\nMeeting ID：${meetingid}`,
  );
  expect(await numberField(page).inputValue()).toBe(meetingid);
  await press(page, "Join meeting");
  await page.getByRole("heading", { name: "Secret plans" }).waitFor();
});

test("a guest reads in his language why he cannot join, and then joins", async () => {
  // The space that the keyboard leaves on a small phone.
  const page = await open({ locale: "zh-CN", viewport: { width: 320, height: 310 } });
  await press(page, "同意");
  await press(page, "快速入会");
  await page.getByRole("textbox", { name: "会议ID" }).fill("4711");
  await page.keyboard.press("Enter");
  await page.keyboard.insertText("小明");
  await press(page, "加入会议");
  await reads(page, "会议已结束或会议不存在，请检查后重试");
  const field = page.getByRole("textbox", { name: "会议ID" });
  await field.fill(meetings.open.meetingid);
  expect(await field.evaluate(({ scrollWidth, clientWidth }) => scrollWidth - clientWidth)).toBe(0);
  await press(page, "加入会议");
  await page.getByRole("heading", { name: "Monday" }).waitFor();
});
