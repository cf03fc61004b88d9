import { expect, test } from "vitest";
import { addAccount, findAccount } from "../store/accounts";
import { stopClock } from "../testing/stopClock";
import type { TestClient } from "../testing/TestClient";
import { startTestService, type TestService } from "../testing/testService";

type Fields = Record<string, string>;

/** Sends a request as the bind pages do. */
async function bind(service: TestService, step: string, fields: Fields): Promise<Fields> {
  const options = { method: "POST", headers: { Origin: service.siteOrigin }, body: JSON.stringify(fields) };
  return (await fetch(`${service.siteOrigin}/bind/${step}`, options)).json() as Promise<Fields>;
}

async function ticketOf(client: TestClient): Promise<string> {
  const { opt } = await client.call("portix_acctra", "getOptWithParameters");
  return String(opt);
}

/** Opens the page that adds an address to the account. */
async function begin(service: TestService, client: TestClient, kind = "email"): Promise<Fields> {
  const { binding = "" } = await bind(service, "start", { uid: client.uid, ticket: await ticketOf(client), kind });
  return { binding };
}

test("an address can be added only with its code and the owner's consent, and only to one account", async () => {
  const service = await startTestService();
  const a = await service.signIn("13800000001");
  const ticket = await ticketOf(a);
  expect(await bind(service, "start", { uid: "1", ticket, kind: "email" })).toEqual({ error: "expired" });
  expect(await bind(service, "start", { uid: a.uid, ticket, kind: "email" })).toEqual({ error: "expired" });
  const again = { uid: a.uid, ticket: await ticketOf(a), kind: "mobile" };
  expect(await bind(service, "start", again)).toEqual({ error: "has_one" });
  const { binding = "" } = await begin(service, a);
  const account = "A@example.org";
  for (const account of ["nobody", "13800000009"]) {
    expect(await bind(service, "code", { binding, account })).toEqual({ error: "account_wrong" });
  }
  expect(await bind(service, "code", { binding, account })).toEqual({});
  const code = service.codeFor("a@example.org", 5) ?? "";
  // A person who borrows the phone can get the code for the new address, but not the owner's password or code.
  for (const consent of ["", "secret123", code]) {
    expect(await bind(service, "finish", { binding, account, code, consent })).toEqual({ error: "consent_wrong" });
  }
  const consent = service.codeFor("008613800000001", 6) ?? "";
  expect(await bind(service, "finish", { binding, account, code: "", consent })).toEqual({ error: "code_wrong" });
  expect(await bind(service, "finish", { binding, account, code, consent })).toEqual({});
  expect(findAccount(service.store, a.uid)).toMatchObject({ email: "a@example.org", mobile: "13800000001" });

  const second = await begin(service, await service.signIn("13800000002"));
  expect(await bind(service, "code", { ...second, account })).toEqual({ error: "taken" });
});

test("a script finds out for only a few addresses whether they have an account", async () => {
  stopClock();
  const service = await startTestService();
  const opened = await begin(service, await service.signIn("13800000001"));
  for (let index = 0; index < 250; index += 1) addAccount(service.store, { email: `a${index}@example.org` });
  const tell = (step: string, index: number) => bind(service, step, { ...opened, account: `a${index}@example.org` });
  const answers = await Promise.all(Array.from({ length: 250 }, (_, index) => tell("code", index)));
  // One code was sent for the sign-in.
  expect(answers.filter(({ error }) => error === "taken")).toHaveLength(199);
  expect(answers.filter(({ error }) => error === "later")).toHaveLength(51);
  expect(await tell("finish", 249)).toEqual({ error: "consent_wrong" });
});

test("a new password ends the tickets that were issued under the old one", async () => {
  const service = await startTestService();
  const thief = await service.signIn("13800000001", "borrowed");
  const ticket = await ticketOf(thief);
  const opened = await begin(service, thief);

  const owner = await service.connect("own");
  const phone = { callingCode: "86", phoneNum: "13800000001", useType: 4 };
  await owner.call("portix_acctra", "getSmsWithBusiType", phone);
  const verifyCode = service.codeFor("008613800000001", 4) ?? "";
  const change = { account: "13800000001", password: "secret123", verifyCode };
  expect(await owner.call("portix_acctra", "modifyPasswordWithAccount", change)).toMatchObject({ code: 0 });

  const expired = { error: "expired" };
  expect(await bind(service, "start", { uid: thief.uid, ticket, kind: "email" })).toEqual(expired);
  expect(await bind(service, "code", { ...opened, account: "thief@example.org" })).toEqual(expired);
});

test("a social account can sign in after a phone number was added", async () => {
  const service = await startTestService({ socialDev: true });
  const client = await service.connect();
  const login = () => client.call("portix_acctra", "thirdLoginWithParameters", { platform: 0 });
  const { code: needsPhone, error } = await login();
  expect(needsPhone).toBe(-16);
  const { pathname, searchParams } = new URL(String(error));
  expect(pathname).toBe("/bind-phone");
  const start = await bind(service, "start", { ticket: searchParams.get("ticket") ?? "" });
  // The first one is a Chinese mobile number without its 0, and the last one a Chinese landline number.
  for (const account of ["0151 12345678", "０１５１１２３４５６７８", "(305) 234-5678", "(201) 555-0123"])
    expect(await bind(service, "code", { ...start, account })).toEqual({ error: "account_wrong" });
  const account = "13800000001";
  await bind(service, "code", { ...start, account });
  const code = service.codeFor(`0086${account}`, 5) ?? "";
  const bound = await bind(service, "finish", { ...start, account, code });
  expect(bound).toMatchObject({ user_status: "0", uid: expect.any(String) });
  const { uid, credit } = bound;
  const signedIn = { code: 0, uid: Number(uid) };
  expect(await client.call("portix_acctra", "creditLogin", { uid: Number(uid), credit: credit ?? "" })).toMatchObject(
    signedIn,
  );
  expect(await login()).toMatchObject(signedIn);
});
