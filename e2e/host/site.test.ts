import type { FrameLocator, Page } from "playwright-core";
import { expect, test } from "vitest";
import { seed } from "../../service/seed";
import { findAccount } from "../../service/store/accounts";
import { codeFor } from "../../service/testing/codeFor";
import { TestClient } from "../../service/testing/TestClient";
import { newPerson } from "../support/browser";
import { setStage } from "../support/stage";

const stage = setStage();

interface Shown {
  page: Page;
  frame: FrameLocator;
  /** The page's calls to the app, in order. */
  calls: { method: string; data: unknown }[];
  messages: { channel: string; message: string }[];
}

/** Opens a page of the site in the app's web view. */
async function show(address: string, answers: Record<string, () => unknown> = {}): Promise<Shown> {
  const page = await newPerson(stage.browser, "about:blank");
  const calls: Shown["calls"] = [];
  const messages: Shown["messages"] = [];
  await page.exposeFunction("answerCall", async (method: string, data: unknown) => {
    calls.push({ method, data });
    return (await answers[method]?.()) ?? null;
  });
  await page.exposeFunction("hearMessage", (channel: string, message: string) => messages.push({ channel, message }));
  await page.goto(`${stage.service.appOrigin}/e2e/pages/sitePage.html?page=${encodeURIComponent(address)}`);
  return { page, frame: page.frameLocator("iframe"), calls, messages };
}

/** The verification code for an account, as soon as it has been sent. */
async function sentCode(to: string): Promise<string> {
  await expect.poll(() => codeFor(stage.service.dataFolder, to)).toBeTruthy();
  return codeFor(stage.service.dataFolder, to) as string;
}

test("only the app can run scripts in its pages", async () => {
  const { page, frame } = await show("/licence?lang=zh_CN");
  await frame.getByRole("heading", { name: "隐私政策" }).waitFor();
  await page.frames()[1]?.evaluate(() => window.postMessage({ t: "eval", id: 1, script: "window.intruder = true" }));
  const outcomes = await page.evaluate(async () => [
    await window.page.evaluate("document.title"),
    await window.page.evaluate("nothing.at.all"),
    await window.page.evaluate("typeof intruder"),
  ]);
  expect(outcomes).toEqual(['"隐私政策"', "null", '"undefined"']);
});

test("pages of another origin may not frame the bind page", async () => {
  const page = await newPerson(stage.browser, `${stage.service.siteOrigin}/download`);
  await page.setContent(`<iframe src="${stage.service.siteOrigin}/bind-email"></iframe>`);
  await expect.poll(() => page.frames()[1]?.url()).toBe("chrome-error://chromewebdata/");
});

test("an e-mail address is added to an account", async () => {
  const { accounts } = await seed(stage.service.store, { accounts: [{ key: "a", mobile: "13800000001" }] });
  const { uid, account, password } = accounts.a as (typeof accounts)[string];
  const client = await TestClient.open(stage.service.appOrigin, "phone");
  await client.call("portix_acctra", "accountLogin", { account, password });
  const getOTP = async () => (await client.call("portix_acctra", "getOptWithParameters")).opt;
  const { frame, calls } = await show("/bind-email", { getUid: () => uid, getOTP, complete: () => "success" });

  const address = frame.getByLabel("Email address");
  await address.fill("nobody");
  await frame.getByRole("button", { name: "Send code" }).click();
  await frame.getByText("This is no email address.").waitFor();
  await address.fill("a@example.org");
  await frame.getByRole("button", { name: "Send code" }).click();
  await frame.getByText("The code is on its way.").waitFor();
  await frame.getByLabel("Verification code").fill(await sentCode("a@example.org"));
  const consent = frame.getByLabel("Your password, or the code sent to 13800000001");
  await consent.fill("secret123");
  await frame.getByRole("button", { name: "Save" }).click();
  await frame.getByText("The password or the second code is wrong.").waitFor();
  await consent.fill(password);
  await frame.getByRole("button", { name: "Save" }).click();
  await frame.getByText("Your email address is saved.").waitFor();
  expect(findAccount(stage.service.store, uid)?.email).toBe("a@example.org");
  await expect.poll(() => calls.at(-1)?.method).toBe("complete");
  await frame.getByRole("button", { name: "Done" }).click();
  await expect.poll(() => calls.at(-1)?.method).toBe("closeWebview");
  client.socket.close();
});

test("a phone number is added to a social account, and the app is told how to sign in", async () => {
  const client = await TestClient.open(stage.service.appOrigin, "phone");
  const { error } = await client.call("portix_acctra", "thirdLoginWithParameters", { platform: 0 });
  const { pathname, search } = new URL(String(error));
  const { frame, messages } = await show(`${pathname}${search}&lang=zh`);
  await frame.getByLabel("手机号").fill("13800000002");
  await frame.getByRole("button", { name: "获取验证码" }).click();
  await frame.getByLabel("验证码").fill(await sentCode("008613800000002"));
  await frame.getByRole("button", { name: "保存" }).click();
  await expect.poll(() => messages.length).toBe(2);
  expect(messages.map(({ channel }) => channel)).toEqual(["OlvyWKWebViewAPI", "AndroidJSInterfaceV2"]);
  const { module, name, parameters } = JSON.parse(messages[0]?.message ?? "");
  expect([module, name]).toEqual(["ui", "lgnBindMobileSuccess"]);
  const { uid, credit, user_status } = JSON.parse(parameters);
  expect(user_status).toBe("0");
  expect(await client.call("portix_acctra", "creditLogin", { uid: Number(uid), credit })).toMatchObject({ code: 0 });
  client.socket.close();
});

test("a score reaches the app as strings", async () => {
  const answers = { getUid: () => "7", getAppId: () => "1234567890", getChannelName: () => "123456789" };
  const { frame, calls } = await show("/feedback?lang=en_US", answers);
  await frame.getByRole("radio", { name: "2: poor" }).check();
  await frame.getByRole("checkbox", { name: "Sound" }).check();
  await frame.getByRole("textbox").fill("Too quiet");
  await frame.getByRole("button", { name: "Send" }).click();
  await frame.getByText("Thank you").waitFor();
  await expect.poll(() => calls.at(-1)?.method).toBe("showEndPage");
  expect(calls.at(-2)).toEqual({
    method: "sendUserReportData",
    data: {
      uid: "7",
      appid: "1234567890",
      score: "2",
      type: "sound",
      description: "Too quiet",
      time: expect.stringMatching(/^\d{13}$/),
      channelname: "123456789",
      typeOrigin: "meeting",
    },
  });
});

const invitation = "?meetingid=123456789&pwd=UFBQUA==&title=<b>C++</b> 计划&starttime=1893456000000&duration=3600";

test.each([
  ["as the app writes it", invitation],
  ["changed by a mail", invitation.replaceAll("&", "%26")],
])("an invitation %s shows its link's texts as plain text, and opens the app with them", async (_, query) => {
  const page = await newPerson(stage.browser, `${stage.service.siteOrigin}/meeting-share${query}`, {
    timezoneId: "Asia/Shanghai",
  });
  await page.getByText("<b>C++</b> 计划").waitFor();
  await page.getByText("123456789", { exact: true }).waitFor();
  await page.getByText("Tuesday, January 1, 2030, 08:00 – 09:00").waitFor();
  const link = await page.getByRole("link", { name: "Join the meeting" }).getAttribute("href");
  expect(link).toBe(`${stage.service.appOrigin}/${new URL(page.url()).search}`);
});

test("an invitation says so if the browser has no microphone, as in some chat apps", async () => {
  const page = await newPerson(stage.browser, `${stage.service.siteOrigin}/meeting-share${invitation}`);
  const warning = page.getByText("without camera and microphone");
  expect(await warning.isVisible()).toBe(false);
  await page.addInitScript(() => Object.defineProperty(navigator, "mediaDevices", { value: undefined }));
  await page.reload();
  await warning.waitFor();
});
