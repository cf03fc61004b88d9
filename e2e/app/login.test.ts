import type { BrowserContextOptions, Page } from "playwright-core";
import { beforeAll, expect, test } from "vitest";
import { KVLocaleEn, type LocalText, type TextKey } from "../../app/core/texts/KVLocaleEn";
import { KVLocaleZh } from "../../app/core/texts/KVLocaleZh";
import { CodeUse } from "../../service/proofs/Codes";
import { seed } from "../../service/seed";
import { findAccountBy } from "../../service/store/accounts";
import { codeFor } from "../../service/testing/codeFor";
import { newPerson, stopTapClock } from "../support/browser";
import { pressBack } from "../support/pressBack";
import { seeProfile, signOut } from "../support/profile";
import { press } from "../support/signIn";
import { setStage } from "../support/stage";

const stage = setStage();

const textsOf = (table: Record<TextKey, LocalText>) => table as Record<TextKey, string>;
const en = textsOf(KVLocaleEn);
const zh = textsOf(KVLocaleZh);

const open = (options: BrowserContextOptions = {}) => newPerson(stage.browser, stage.service.appOrigin, options);
/** The verification code that was sent, as the user reads it on his phone. */
async function sentCode(to: string, use?: number): Promise<string> {
  const sent = () => codeFor(stage.service.dataFolder, to, use);
  await expect.poll(sent).toBeTruthy();
  return sent() as string;
}
const see = (page: Page, text: string) => page.getByText(text).first().waitFor();
const type = (page: Page, field: string, text: string) => page.getByPlaceholder(field).fill(text);

test.each([
  ["English", "en-US", en, "13800000011", /^User \d+$/],
  ["Chinese", "zh-CN", zh, "13800000012", /^用户 \d+$/],
])("a new user reads, agrees, signs in by code and takes a name, in %s", async (_, locale, texts, phone, firstName) => {
  const page = await open({ locale });
  await press(page, texts.Cancel);
  await see(page, texts.Meeting_agree_continue_use);
  await page.getByRole("link", { name: texts.Meeting_private_protocol }).click();
  await page.frameLocator("iframe").getByRole("heading").first().waitFor();
  await press(page, texts.Control_back);
  await press(page, texts.Normal_agree);

  await press(page, texts.Sign_login);
  await type(page, texts.Sign_login_phone_hint, "123");
  await press(page, texts.Sign_login_get_verifycode);
  await see(page, texts.Input_actual_phone_number);
  await type(page, texts.Sign_login_phone_hint, phone);
  await press(page, texts.Sign_login_get_verifycode);
  await see(page, texts.Sms_success_to_send_your_phone);
  // The field for the code has the focus, and accepts only digits.
  await page.keyboard.type("12a3456789");
  await page.keyboard.press("Enter");
  await see(page, texts.Sms_verification_code_error);
  expect(await page.getByPlaceholder(texts.Sign_login_sms_hint).inputValue()).toBe("123456");
  await type(page, texts.Sign_login_sms_hint, await sentCode(`0086${phone}`));
  await page.keyboard.press("Enter");

  const name = page.getByRole("textbox", { name: texts.User_input_screen_name });
  expect(await name.inputValue()).toMatch(firstName);
  await page.goBack();
  await name.fill("");
  await press(page, texts.determine);
  await see(page, texts.User_modify_none_null);
  await name.fill("Anna");
  await press(page, texts.determine);
  await see(page, texts.Meeting_modify_success);
  await name.waitFor({ state: "detached" });
  await press(page, texts.Sign_tab_me);
  await seeProfile(page, "Anna");
});

test("nobody can skip the request for consent, but the user may leave", async () => {
  const page = await open();
  // Browsers let a page handle the back key only after the user has touched it.
  await press(page, en.Cancel);
  await pressBack(page);
  await see(page, en.Meeting_click_again_exit);
  await stopTapClock(page, 1100);
  await pressBack(page);
  await press(page, en.Cancel);
  await pressBack(page);
  await page.waitForURL("about:blank");
});

test("a foreign number gets its code, and its country is remembered", async () => {
  const page = await open();
  await press(page, en.Normal_agree);
  await press(page, en.Sign_login);
  await press(page, `${en.Meeting_select_zone} +86`);
  await press(page, "+65 Singapore");
  await press(page, en.Control_back);
  await press(page, en.Sign_login);
  await page.getByRole("button", { name: `${en.Meeting_select_zone} +65` }).waitFor();
  await type(page, en.Sign_login_phone_hint, "81234567");
  await press(page, en.Sign_login_get_verifycode);
  await signInByCode(page, "81234567", await sentCode("006581234567"));
  await page.getByRole("textbox", { name: en.User_input_screen_name }).waitFor();
});

test("a pasted number keeps its calling code, whatever country is selected", async () => {
  const page = await open();
  await press(page, en.Normal_agree);
  await press(page, en.Sign_login);
  await page.getByRole("button", { name: `${en.Meeting_select_zone} +86` }).waitFor();
  await type(page, en.Sign_login_phone_hint, "+1 305 234 5678");
  await press(page, en.Sign_login_get_verifycode);
  await sentCode("0013052345678");
});

test("a German types his number as at home, and receives every code", async () => {
  const page = await open({ locale: "de-DE" });
  await press(page, en.Normal_agree);
  await press(page, en.Sign_login);
  await page.getByRole("button", { name: `${en.Meeting_select_zone} +49` }).waitFor();
  await type(page, en.Sign_login_phone_hint, "015112345678");
  await press(page, en.Sign_login_get_verifycode);
  await type(page, en.Sign_login_sms_hint, await sentCode("004915112345678"));
  await page.keyboard.press("Enter");
  await page.getByRole("textbox", { name: en.User_input_screen_name }).fill("Jan");
  await press(page, en.determine);
  await press(page, en.Sign_tab_me);
  await press(page, "Jan");
  await see(page, "+4915112345678");
  await press(page, en.User_reset_pwd);
  await page.getByRole("textbox", { name: en.User_name }).fill("0151 12345678");
  await press(page, en.Next_action);
  const code = await sentCode("004915112345678", CodeUse.changePassword);
  await page.getByRole("textbox", { name: en.Sign_login_sms_hint }).fill(code);
  await press(page, en.Next_action);
  await page.getByRole("textbox", { name: en.User_psd }).fill("remember3d");
  await press(page, en.determine);
  await see(page, en.Success_to_change_psd);
  await press(page, en.Sign_login);
  await page.getByRole("tab", { name: en.Sign_login_account }).click();
  await signInByPassword(page, "0151 12345678", "remember3d");
  await press(page, en.Sign_tab_me);
  await seeProfile(page, "Jan");
});

/** From the first page to the fields for account and password. */
async function openAccountTab(page: Page): Promise<void> {
  await press(page, en.Normal_agree);
  await press(page, en.Sign_login);
  await page.getByRole("tab", { name: en.Sign_login_account }).click();
}

async function signInByPassword(page: Page, account: string, password: string): Promise<void> {
  await type(page, en.Sign_login_email_or_phone_hint, account);
  await type(page, en.Sign_login_psd_hint, password);
  await press(page, en.Sign_login);
}

/** In China, a stranger has the German's number. */
beforeAll(() => seed(stage.service.store, { accounts: [{ key: "stranger", mobile: "15112345679" }] }));

test.each([
  ["phone number", { mobile: "13800000021" }, "13800000021", "008613800000021"],
  ["German number", { mobile: "+4915112345679" }, "15112345679", "004915112345679"],
  ["e-mail address", { email: "ben@example.org" }, "ben@example.org", "ben@example.org"],
])("a user who has forgotten his password signs in again with his %s", async (_, known, account, outboxName) => {
  await seed(stage.service.store, { accounts: [{ key: account, nick: "Ben", ...known }] });
  const page = await open({ locale: "de-DE" });
  await openAccountTab(page);
  await signInByPassword(page, account, "forgotten1");
  await see(page, en.Incorrect_username_or_password);
  await press(page, en.Forget_psd);
  await page.getByRole("textbox", { name: en.User_name }).fill("nobody@example.org");
  await press(page, en.Next_action);
  await see(page, en.This_user_does_not_exist);
  await page.getByRole("textbox", { name: en.User_name }).fill(account);
  await press(page, en.Next_action);

  const code = page.getByRole("textbox", { name: en.Sign_login_sms_hint });
  await code.fill("12345");
  await press(page, en.Next_action);
  await see(page, en.Please_input_correct_sms);
  const right = await sentCode(outboxName, CodeUse.findPassword);
  await code.fill(right === "123456" ? "654321" : "123456");
  await press(page, en.Next_action);
  await see(page, en.Incorrect_verification_code);
  await code.fill(right);
  await press(page, en.Next_action);

  const password = page.getByRole("textbox", { name: en.User_psd });
  await password.pressSequentially("only-letters");
  await see(page, en.Setting_psd_refused);
  expect(await password.inputValue()).toBe("onlyletters");
  await press(page, en.determine);
  await see(page, en.Incorrect_psd_of_format);
  // As a password manager does.
  await password.fill("remember-3d");
  await see(page, en.Setting_psd_refused);
  expect(await password.inputValue()).toBe("onlyletters");
  await password.fill("remember3d");
  await press(page, en.determine);
  await see(page, en.Success_to_change_psd);
  await press(page, en.Sign_login);
  await page.getByRole("tab", { name: en.Sign_login_account }).click();
  await signInByPassword(page, account, "remember3d");
  await press(page, en.Sign_tab_me);
  await seeProfile(page, "Ben");
});

test("an e-mail address without an account gets one, and its owner is signed in", async () => {
  const page = await newPerson(stage.browser, `${stage.service.appOrigin}/e2e/pages/onePage.html`);
  await page.evaluate(() => window.onePage.register());
  await page.getByRole("textbox", { name: en.User_name }).fill("new@example.org");
  await press(page, en.Next_action);
  const code = await sentCode("new@example.org", CodeUse.changePassword);
  await page.getByRole("textbox", { name: en.Sign_login_sms_hint }).fill(code);
  await press(page, en.Next_action);
  await page.getByRole("textbox", { name: en.User_psd }).fill("remember3d");
  await press(page, en.determine);
  await see(page, en.Login_success_tips);
  expect(findAccountBy(stage.service.store, { email: "new@example.org" })?.uid).toBe(
    await page.evaluate(() => window.onePage.uid()),
  );
});

test("on a slow line, a script gets its code without waiting for anything", async () => {
  const phone = "13800000061";
  const page = await open({ reducedMotion: "no-preference" });
  const line = await page.context().newCDPSession(page);
  const conditions = { offline: false, latency: 250, downloadThroughput: -1, uploadThroughput: -1 };
  await line.send("Network.emulateNetworkConditions", conditions);
  await page.getByRole("button", { name: en.Normal_agree }).click();
  await page.getByRole("button", { name: en.Sign_login }).click();
  await page.getByPlaceholder(en.Sign_login_phone_hint).fill(phone);
  const getCode = page.getByRole("button", { name: en.Sign_login_get_verifycode });
  // Playwright does this, too, after it has found the button still moving for the third time.
  await getCode.evaluate((button) => button.scrollIntoView({ inline: "start", behavior: "instant" }));
  await getCode.click();
  await sentCode(`0086${phone}`);
});

test("a code works only once", async () => {
  const phone = "13800000031";
  const [first, second] = [await open(), await open()];
  await press(first, en.Normal_agree);
  await press(first, en.Sign_login);
  await type(first, en.Sign_login_phone_hint, phone);
  await press(first, en.Sign_login_get_verifycode);
  const code = await sentCode(`0086${phone}`);
  await signInByCode(first, phone, code);
  await first.getByRole("textbox", { name: en.User_input_screen_name }).waitFor();
  await press(second, en.Normal_agree);
  await press(second, en.Sign_login);
  await signInByCode(second, phone, code);
  await see(second, en.Sms_verification_code_error);
});

async function signInByCode(page: Page, phone: string, code: string): Promise<void> {
  await type(page, en.Sign_login_phone_hint, phone);
  await type(page, en.Sign_login_sms_hint, code);
  await page.keyboard.press("Enter");
}

test("without a network nothing is sent or lost, and with one it continues", async () => {
  const phone = "13800000041";
  const page = await open();
  await press(page, en.Normal_agree);
  await press(page, en.Sign_login);
  await type(page, en.Sign_login_phone_hint, phone);
  await page.context().setOffline(true);
  await press(page, en.Sign_login_get_verifycode);
  await see(page, en.Internet_is_not_work);
  await signInByCode(page, phone, "123456");
  await see(page, en.Internet_is_not_work);
  await page.getByRole("link", { name: en.Sign_protect_private_protocol }).click();
  await see(page, en.Internet_is_not_work);
  await page.context().setOffline(false);
  await press(page, en.Sign_login_get_verifycode);
  await signInByCode(page, phone, await sentCode(`0086${phone}`));
  await page.getByRole("textbox", { name: en.User_input_screen_name }).waitFor();
});

/** The app recognises by the share sheet that other apps are available. */
async function openWithOtherApps(): Promise<Page> {
  const page = await open();
  await page.addInitScript(() => Object.assign(navigator, { share: () => {} }));
  await page.reload();
  await press(page, en.Normal_agree);
  return page;
}

async function bindPhone(page: Page, phone: string): Promise<void> {
  const bindPage = page.frameLocator("iframe").last();
  await bindPage.getByLabel("Phone number").fill(phone);
  await bindPage.getByRole("button", { name: "Send code" }).click();
  // With the wide digits of Chinese keyboards.
  const code = (await sentCode(`0086${phone}`)).replace(/\d/g, (digit) => "０１２３４５６７８９"[Number(digit)] ?? "");
  await bindPage.getByLabel("Verification code").fill(code);
  await bindPage.getByRole("button", { name: "Save" }).click();
}

test("a WeChat account is linked to a phone number, and then signs in without it", async () => {
  const phone = "13800000051";
  const page = await openWithOtherApps();
  await press(page, "WeChat");
  await page.frameLocator("iframe").last().getByLabel("Phone number").waitFor();
  await press(page, en.Control_back);
  await see(page, en.User_exit_bind_login_again);

  await press(page, "WeChat");
  await bindPhone(page, phone);
  await see(page, en.Login_success_tips);
  await press(page, en.Sign_tab_me);
  await signOut(page, "Sam Example");
  await press(page, "WeChat");
  await press(page, en.Sign_tab_me);
  await seeProfile(page, "Sam Example");
});

test.each([
  { declined: en.Header_Icon, phone: "13800000052", kept: { nick: "Sam Example", images: "" } },
  { declined: en.Sign_login_nick, phone: "13800000053", kept: { nick: "Wei", images: expect.stringMatching(/./) } },
])(
  "a user with an account takes all from WeChat but what he declines: $declined",
  async ({ declined, phone, kept }) => {
    await seed(stage.service.store, { accounts: [{ key: phone, nick: "Wei", mobile: phone }] });
    const page = await openWithOtherApps();
    await press(page, "WeChat");
    await bindPhone(page, phone);
    const offer = page.getByRole("dialog", { name: en.Sync_header_to_wechat });
    await offer.getByRole("button", { name: declined }).click();
    await press(page, en.Sync);
    await press(page, en.Sign_tab_me);
    await seeProfile(page, kept.nick);
    await expect.poll(() => findAccountBy(stage.service.store, { uac: 86, mobile: phone })).toMatchObject(kept);
  },
);
