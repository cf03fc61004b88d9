import { setImmediate } from "node:timers/promises";
import { expect, test } from "vitest";
import { tryLater } from "../../protocol/tryLater";
import type { Service } from "../calls/Service";
import { Limit } from "../proofs/Limit";
import { hashPassword } from "../proofs/passwords";
import { Turns } from "../proofs/Turns";
import { addAccount, changeAccount } from "../store/accounts";
import { stopClock } from "../testing/stopClock";
import { TestClient } from "../testing/TestClient";
import { startTestService, type TestService } from "../testing/testService";
import { provePassword } from "./provePassword";

const acctra = "portix_acctra";
const phone = { callingCode: "86", phoneNum: "13800000001" };
const account = `0086${phone.phoneNum}`;
const behindProxy = { listen: { host: "localhost", appPort: 0, sitePort: 0 } };

/** Each call has a new device id, as a script would do it. */
const callFrom = (service: TestService, address: string) => async (method: string, args: object) => {
  const client = await TestClient.open(service.appOrigin, crypto.randomUUID(), undefined, address);
  const { code } = await client.call(acctra, method, args as never);
  client.socket.close();
  return code;
};

test("a caller who guesses passwords is stopped, and the owner can sign in from another address", async () => {
  const service = await startTestService(behindProxy);
  const { uid } = await service.signIn(phone.phoneNum);
  changeAccount(service.store, uid, { password: await hashPassword("secret123") });
  const [thief, owner] = ["198.51.100.7", "203.0.113.7"].map((address) => callFrom(service, address));
  const guess = (password: string) => thief?.("accountLogin", { account: phone.phoneNum, password });

  const guesses = await Promise.all(Array.from({ length: 30 }, (_, index) => guess(`secret${index}`)));
  expect(guesses.filter((code) => code === 7)).toHaveLength(10);
  expect(guesses.filter((code) => code === tryLater)).toHaveLength(20);
  expect(await guess("secret123")).toBe(tryLater);
  for (let again = 0; again < 12; again += 1) {
    expect(await owner?.("accountLogin", { account, password: "secret123" })).toBe(0);
  }
});

test("a script that tries many accounts is stopped, and a school with some typing errors is not", async () => {
  const service = await startTestService(behindProxy);
  const password = "secret123";
  const hash = await hashPassword(password);
  const phones = Array.from({ length: 100 }, (_, index) => String(13_800_000_000 + index));
  for (const mobile of phones) addAccount(service.store, { uac: 86, mobile, password: hash });
  stopClock();

  const script = callFrom(service, "198.51.100.7");
  const guessCode = async (phoneNum: string) => {
    await script("getSmsWithParameters", { callingCode: "86", phoneNum });
    return script("smsLoginWithParameters", { callingCode: "86", phoneNum, verificationCode: "wrong" });
  };
  expect(new Set(await Promise.all(phones.slice(0, 60).map(guessCode)))).toEqual(new Set([11]));
  const guesses = await Promise.all(
    phones.map((account) => script("accountLogin", { account, password: "password1" })),
  );
  expect(guesses.filter((code) => code === 7)).toHaveLength(20);
  expect(guesses.filter((code) => code === tryLater)).toHaveLength(80);

  // Of 200 pupils, one in five mistypes the password at first.
  const pupil = callFrom(service, "203.0.113.7");
  const mistyped = phones.slice(0, 40).map((account) => pupil("accountLogin", { account, password: "secret124" }));
  expect(new Set(await Promise.all(mistyped))).toEqual(new Set([7]));
  expect(await pupil("accountLogin", { account: phones[0], password })).toBe(0);
});

test("a script finds out for only a few numbers whether they have an account, and others can still ask for codes", async () => {
  const service = await startTestService(behindProxy);
  addAccount(service.store, { uac: 86, mobile: phone.phoneNum });
  const [script, owner] = ["198.51.100.7", "203.0.113.7"].map((address) => callFrom(service, address)) as [
    Caller,
    Caller,
  ];
  stopClock();
  const findPassword = (caller: Caller, phoneNum: string) =>
    caller("getSmsWithBusiType", { callingCode: "86", phoneNum, useType: 4 });
  const setPassword = (account: string) =>
    script("modifyPasswordWithAccount", { account, password: "secret123", verifyCode: "000000" });
  expect(await setPassword(phone.phoneNum)).toBe(await setPassword("13900000000"));

  const unknown = Array.from({ length: 100 }, (_, index) => findPassword(script, String(13_900_000_000 + index)));
  const answers = await Promise.all(unknown);
  expect(answers.filter((code) => code === 4)).toHaveLength(80);
  expect(answers.filter((code) => code === tryLater)).toHaveLength(20);
  expect(await findPassword(script, phone.phoneNum)).toBe(tryLater);
  expect(await findPassword(owner, phone.phoneNum)).toBe(0);
});

test("a password that is changed while it is checked no longer signs in", async () => {
  const { store } = await startTestService();
  const { uid } = addAccount(store, { uac: 86, mobile: phone.phoneNum, password: await hashPassword("secret123") });
  const changed = await hashPassword("secret456");
  const wrongTries = { account: new Limit(10, 1), allAccounts: new Limit(80, 20) };
  const service = { store, wrongTries, passwordChecks: new Turns() } as unknown as Service;
  const checking = provePassword(service, { uac: 86, mobile: phone.phoneNum }, "secret123", "203.0.113.7");
  await setImmediate();
  changeAccount(store, uid, { password: changed });
  expect(await checking).toBe("wrong");
});

test("wrong tries from another address leave a code valid for its owner, those from several do not", async () => {
  const service = await startTestService(behindProxy);
  const callers = ["198.51.100.7", "203.0.113.7", "203.0.113.8"].map((address) => callFrom(service, address));
  const [stranger, owner, another] = callers as [Caller, Caller, Caller];
  const signIn = (caller: Caller, verificationCode = "") =>
    caller("smsLoginWithParameters", { ...phone, verificationCode });
  const tryOften = async (caller: Caller) => {
    for (let tried = 0; tried < 5; tried += 1) expect(await signIn(caller, "wrong")).toBe(11);
    expect(await signIn(caller, "wrong")).toBe(12);
  };
  expect(await owner("getSmsWithParameters", phone)).toBe(0);
  await tryOften(stranger);
  // No new code is sent so soon, and the stranger is not told that one is on its way.
  expect(await stranger("getSmsWithParameters", phone)).toBe(tryLater);
  expect(await owner("getSmsWithParameters", phone)).toBe(-99);
  expect(await signIn(owner, service.codeFor(account, 1))).toBe(0);

  await owner("getSmsWithBusiType", { ...phone, useType: 4 });
  const check = (caller: Caller, verifyCode = "") => caller("verifySmsCode", { ...phone, useType: 4, verifyCode });
  for (const caller of [stranger, another]) for (let tried = 0; tried < 5; tried += 1) await check(caller, "wrong");
  expect(await check(owner, service.codeFor(account, 4))).toBe(56);
});

type Caller = ReturnType<typeof callFrom>;

test("a class behind one address gets its codes, and a flood from one address does not block the others", async () => {
  const service = await startTestService(behindProxy);
  const flood = await TestClient.open(service.appOrigin, "script", undefined, "198.51.100.7");
  const ask = (client: TestClient, last: number) =>
    client.call(acctra, "getSmsWithParameters", { callingCode: "86", phoneNum: String(13_900_000_000 + last) });
  stopClock();
  const codes = await Promise.all(Array.from({ length: 250 }, (_, index) => ask(flood, index)));
  expect(codes.map(({ code }) => code)).toEqual(codes.map((_, index) => (index < 200 ? 0 : tryLater)));
  expect(await ask(await service.connect(), 1000)).toEqual({ code: 0 });
});
