import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { type Seed, type Seeded, seed } from "../../service/seed";
import { newPerson } from "../support/browser";
import { takesTouch } from "../support/finger";
import { press, signIn } from "../support/signIn";
import { setStage } from "../support/stage";

const stage = setStage();

/** A company with departments below each other. Each test has its own people. */
const company = (key: string, numbers: [string, string]): Seed => ({
  accounts: numbers.map((mobile, at) => ({ key: `${key}${at}`, mobile, nick: `Person ${at}` })),
  companies: [
    {
      key,
      name: "Example Ltd",
      departments: [
        { key: "sales", name: "Sales" },
        { key: "east", name: "East", parent: "sales" },
        { key: "office", name: "Sales", parent: "east" },
      ],
      members: [
        { name: "Ann", account: `${key}0`, departments: ["sales"] },
        { name: "Ben", account: `${key}1`, departments: ["sales", "east"] },
        { name: "Cat", departments: ["east"] },
        { name: "Dan", departments: ["office"] },
      ],
    },
  ],
  meetings: [{ key, organiser: `${key}0`, title: "Monday", begin: "+1d", minutes: 30 }],
});

async function openAs(person: Seeded["accounts"][string] | undefined): Promise<Page> {
  const page = await newPerson(stage.browser, `${stage.service.appOrigin}/e2e/pages/onePage.html`);
  const { account = "", password = "" } = person ?? {};
  await page.evaluate(([account, password]) => window.onePage.signIn(account, password), [account, password] as const);
  return page;
}

test("a colleague chosen from the tree finds the meeting in his own list", async () => {
  const { accounts, meetings } = await seed(stage.service.store, company("a", ["13800000001", "13800000002"]));
  const [ann, ben] = await Promise.all([openAs(accounts.a0), openAs(accounts.a1)]);
  expect(await ben.evaluate(() => window.onePage.meetings())).toEqual([]);

  const { meetingid = "" } = meetings.a ?? {};
  await ann.evaluate((meetingId) => {
    window.onePage.chooseColleagues({ meetingId, invited: [], isOnMeeting: false });
  }, meetingid);
  await press(ann, "+ Invite");
  const search = ann.getByPlaceholder("Search members");
  await search.fill("Zoe");
  await ann.getByText("No user is found").waitFor();
  await search.fill("");
  await ann.getByRole("button", { name: "Sales" }).click();
  await ann.getByRole("checkbox", { name: "East" }).click();
  await ann.getByRole("checkbox", { name: "Ben", checked: true }).waitFor();
  await press(ann, "Add（3）");
  await press(ann, "Remove Cat");
  await press(ann, "Confirm（3）");
  await ann.getByText("Successfully invited").waitFor();
  await ann.getByRole("heading", { name: "Home" }).waitFor();
  expect(await ben.evaluate(() => window.onePage.meetings())).toEqual(["Monday"]);
});

test("colleagues are listed by department, also offline after a restart", async () => {
  await seed(stage.service.store, company("b", ["13800000003", "13800000004"]));
  const page = await newPerson(stage.browser, stage.service.appOrigin);
  await signIn(page, stage.service, "13800000003");
  const walkDown = async () => {
    await press(page, "Contact");
    await press(page, "Sales");
    await press(page, "East");
    // The parent department has the same name.
    await takesTouch(page);
    await page.getByRole("button", { name: "Sales" }).last().click();
    await press(page, "Dan");
    await page.getByText("East - Sales").waitFor();
  };
  await walkDown();
  await page.goBack();
  await page.getByRole("navigation").getByRole("button", { name: "Sales" }).click();
  await page.getByRole("button", { name: "Ann" }).waitFor();
  await press(page, "Close");
  await page.getByRole("heading", { name: "Example Ltd" }).waitFor();

  await page.routeWebSocket(/\/ws$/, (socket) => socket.close());
  await page.reload();
  await walkDown();
});
