import type { Frame, Page } from "playwright-core";
import { expect, test } from "vitest";
import { CodeUse } from "../../service/proofs/Codes";
import { seed } from "../../service/seed";
import { codeFor } from "../../service/testing/codeFor";
import { newPerson } from "../support/browser";
import { press } from "../support/signIn";
import { setStage } from "../support/stage";

const stage = setStage();

const open = () => newPerson(stage.browser, `${stage.service.appOrigin}/e2e/pages/onePage.html`);
const seeHeading = (page: Page, name: string) => page.getByRole("heading", { name, exact: true }).first().waitFor();

/** The page in the app's web view, once it has this title. */
async function shown(page: Page, title: string): Promise<Frame> {
  await seeHeading(page, title);
  return page.frames()[1] as Frame;
}

/** Follows a link, as pages may have them. */
const follow = (frame: Frame, path: string) =>
  frame.evaluate((path) => {
    const link = Object.assign(document.createElement("a"), { href: path });
    document.body.append(link);
    link.click();
  }, path);

/** Calls the app as pages do, with the product's own script. */
const call = (frame: Frame, method: string) =>
  frame.evaluate(`import("/bridge.js").then(({ callApp }) =>
    Promise.race([callApp("User", "${method}"), new Promise((resolve) => setTimeout(resolve, 1000, "no answer"))]))`);

const show = (page: Page, path: string, more: { liveId?: string; navibarHidden?: boolean } = {}) =>
  page.evaluate((options) => window.onePage.openWebPage(options), { url: stage.service.siteOrigin + path, ...more });

test("the app's answers reach its pages unchanged, and unsupported calls get no answer", async () => {
  const page = await open();
  const liveId = `"\\"</script>%41 会议 '\n👋`;
  await show(page, "/licence?lang=en_US", { liveId });
  const frame = await shown(page, "Privacy Policy");
  expect(await call(frame, "getChannelName")).toBe(liveId);
  expect(await call(frame, "getTicketType")).toBe(0);
  expect(await call(frame, "constructor")).toBe("no answer");
});

test("a full-screen page has a close button of its own", async () => {
  const page = await open();
  await show(page, "/licence?lang=en_US", { navibarHidden: true });
  const frame = await shown(page, "Privacy Policy");
  await frame.evaluate(`import("/bridge.js").then(({ callApp }) => {
    window.print = () => document.body.replaceChildren("Printing");
    const button = { buttonType: 1, text: "Print", color: "0xFF24427A", callbackFunName: "print" };
    return callApp("UI", "addRightButtons", { data: [button] });
  })`);
  await press(page, "Print");
  await frame.getByText("Printing").waitFor();
});

test("a page of another site is shown, but gets no answer", async () => {
  const page = await open();
  const body = `<script>
    window.heard = [];
    window.addEventListener("message", ({ data }) => heard.push(data));
    const message = JSON.stringify({ _jscbstub: "heard.push", data: "" });
    parent.postMessage({ t: "call", namespace: "User", method: "getAppId", message }, "*");
  </script>`;
  await page.route("http://elsewhere.example/", (route) => route.fulfill({ body, contentType: "text/html" }));
  await page.evaluate(() => window.onePage.openWebPage({ url: "http://elsewhere.example/" }));
  await page.getByText("Loading...").waitFor({ state: "detached" });
  expect(await page.frames()[1]?.evaluate("heard")).toEqual([]);
});

test("the bar's button goes back through the links, the back key closes the page", async () => {
  const page = await open();
  await show(page, "/licence?lang=en_US");
  await follow(await shown(page, "Privacy Policy"), "/user-licence?lang=en_US");
  await follow(await shown(page, "User Agreement"), "/download?lang=en_US");
  await shown(page, "Video meetings with Kestova");
  await press(page, "Back");
  await shown(page, "User Agreement");
  await page.goBack();
  await seeHeading(page, "Home");
});

test("an e-mail address that the user adds shows in his account, and the page closes itself", async () => {
  const { accounts } = await seed(stage.service.store, { accounts: [{ key: "a", mobile: "13800000061" }] });
  const { account, password } = accounts.a as (typeof accounts)[string];
  const page = await open();
  await page.evaluate(([account, password]) => window.onePage.signIn(account, password), [account, password] as const);
  await show(page, "/bind-email?lang=en_US");
  const frame = await shown(page, "Add email address");
  await frame.getByLabel("Email address").fill("a@example.org");
  await frame.getByRole("button", { name: "Send code" }).click();
  const sent = () => codeFor(stage.service.dataFolder, "a@example.org", CodeUse.binding);
  await expect.poll(sent).toBeTruthy();
  await frame.getByLabel("Verification code").fill(sent() as string);
  await frame.getByLabel(/^Your password/).fill(password);
  await frame.getByRole("button", { name: "Save" }).click();
  await expect.poll(() => page.evaluate(() => window.onePage.email())).toBe("a@example.org");
  await frame.getByRole("button", { name: "Done" }).click();
  await seeHeading(page, "Home");
});
