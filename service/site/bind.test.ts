import { expect, test } from "vitest";
import { findAccount } from "../store/accounts";
import type { TestClient } from "../testing/TestClient";
import { startTestService, type TestService } from "../testing/testService";

type Fields = Record<string, string>;

/** Asks as the bind pages do. */
async function bind(service: TestService, step: string, fields: Fields): Promise<Fields> {
  const options = { method: "POST", headers: { Origin: service.siteOrigin }, body: JSON.stringify(fields) };
  return (await fetch(`${service.siteOrigin}/bind/${step}`, options)).json() as Promise<Fields>;
}

async function ticketOf(client: TestClient): Promise<string> {
  const { opt } = await client.call("portix_acctra", "getOptWithParameters");
  return String(opt);
}

test("an address is bound by whoever gets its code, and to one account only", async () => {
  const service = await startTestService();
  const a = await service.signIn("13800000001");
  const ticket = await ticketOf(a);
  expect(await bind(service, "start", { uid: "1", ticket })).toEqual({ error: "expired" });
  expect(await bind(service, "start", { uid: a.uid, ticket })).toEqual({ error: "expired" });
  const { binding = "" } = await bind(service, "start", { uid: a.uid, ticket: await ticketOf(a) });
  const account = "A@example.org";
  expect(await bind(service, "code", { binding, account: "nobody" })).toEqual({ error: "account_wrong" });
  expect(await bind(service, "code", { binding, account })).toEqual({});
  expect(await bind(service, "finish", { binding, account, code: "" })).toEqual({ error: "code_wrong" });
  const code = service.codeFor("a@example.org", 5) ?? "";
  expect(await bind(service, "finish", { binding, account, code })).toEqual({});
  expect(findAccount(service.store, a.uid)).toMatchObject({ email: "a@example.org", mobile: "13800000001" });

  const b = await service.signIn("13800000002");
  const second = await bind(service, "start", { uid: b.uid, ticket: await ticketOf(b) });
  expect(await bind(service, "code", { ...second, account })).toEqual({ error: "taken" });
  expect(await bind(service, "code", { ...second, account: "+86 138-0000-0001" })).toEqual({ error: "taken" });
});

test("a social account signs in once its phone is bound", async () => {
  const service = await startTestService({ socialDev: true });
  const client = await service.connect();
  const login = () => client.call("portix_acctra", "thirdLoginWithParameters", { platform: 0 });
  const { code: needsPhone, error } = await login();
  expect(needsPhone).toBe(-16);
  const { pathname, searchParams } = new URL(String(error));
  expect(pathname).toBe("/bind-phone");
  const start = await bind(service, "start", { ticket: searchParams.get("ticket") ?? "" });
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
