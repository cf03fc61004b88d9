import { expect, test } from "vitest";
import { UserGroup } from "../../protocol/catalogue";
import type { ValueMap } from "../../protocol/values";
import { seed } from "../seed";
import { addAccount, findAccount } from "../store/accounts";
import { renewToken } from "../store/guests";
import { startTestService, type TestService } from "../testing/testService";

const phone = { callingCode: "86", phoneNum: "13800000002" };
const account = `0086${phone.phoneNum}`;
const acctra = "portix_acctra";
const wrong = "000000";

test("a code opens a new account for its own number only, and signs in no other device", async () => {
  const service = await startTestService();
  const client = await service.connect();
  const signIn = async (args: ValueMap) => (await client.call(acctra, "smsLoginWithParameters", args)).code;
  expect(await client.call(acctra, "getSmsWithParameters", phone)).toEqual({ code: 0 });
  expect(await client.call(acctra, "getSmsWithParameters", phone)).toMatchObject({ code: -99 });
  const verificationCode = service.codeFor(account, 1) as string;

  expect(await signIn({ ...phone, verificationCode: wrong })).toBe(11);
  expect(await signIn({ ...phone, callingCode: "1", verificationCode })).toBe(11);
  const right = { ...phone, verificationCode };
  const user = { code: 0, isNewUser: true, nickName: expect.stringMatching(/^.{1,15}$/), signin: expect.any(String) };
  expect(await client.call(acctra, "smsLoginWithParameters", right)).toMatchObject(user);
  expect(service.codeFor(account, 1)).toBeUndefined();
  // The same call again, as after a lost answer.
  expect(await client.call(acctra, "smsLoginWithParameters", right)).toMatchObject(user);
  const other = await service.connect("other");
  expect(await other.call(acctra, "smsLoginWithParameters", right)).toMatchObject({ code: 11 });
  expect(await client.call(acctra, "getSmsWithParameters", phone)).toEqual({ code: 0 });
  expect(await signIn(right)).toBe(11);
});

/** Signs in with the code that was sent to `to`, and returns the account. */
async function signInFrom(service: TestService, phone: { callingCode: string; phoneNum: string }, to: string) {
  const client = await service.connect();
  await client.call(acctra, "getSmsWithParameters", phone);
  const verificationCode = service.codeFor(to, 1) ?? "";
  const { uid } = await client.call(acctra, "smsLoginWithParameters", { ...phone, verificationCode });
  return findAccount(service.store, String(uid));
}

test.each([
  ["49", "0151 12345678", 49, "15112345678"],
  ["49", "0049 151 12345678", 49, "15112345678"],
  ["86", "+49 151 12345678", 49, "15112345678"],
  // How "0049 …" was once read after +49, +55 and +1. The account gets the right number.
  ["49", "0049 151 12345678", 49, "4915112345678"],
  ["49", "0151 12345678", 55, "4915112345678"],
  ["86", "+49 151 12345678", 1, "004915112345678"],
])("a German signs in with +%s %s to his account with +%i %s", async (callingCode, phoneNum, uac, mobile) => {
  const service = await startTestService();
  const { uid } = addAccount(service.store, { uac, mobile });
  const account = await signInFrom(service, { callingCode, phoneNum }, "004915112345678");
  expect(account).toMatchObject({ uid, uac: 49, mobile: "15112345678" });
});

test.each([
  ["004939112345", { uac: 49, mobile: "4939112345" }],
  // A Norwegian one and an American one. The last one was once saved as a Chinese one, which does not exist.
  ["004792345678", { uac: 1, mobile: "4792345678" }],
  ["004792345678", { uac: 86, mobile: "4792345678" }],
  // Numbers from Trinidad and Norway, and a Mexican and a Brazilian one as they were once written.
  ["0018682934567", { uac: 52, mobile: "18682934567" }],
  ["004792345678", { uac: 55, mobile: "4792345678" }],
])("whoever signs in with %s does not get the account with %o", async (phoneNum, other) => {
  const service = await startTestService();
  const { uid } = addAccount(service.store, other);
  const account = await signInFrom(service, { callingCode: String(other.uac), phoneNum }, phoneNum);
  expect(account).toMatchObject({ isNew: 1 });
  expect(findAccount(service.store, uid)).toMatchObject(other);
});

test("an Argentine has one account and his company with and without the 9 after +54, or keeps two accounts", async () => {
  const service = await startTestService();
  const members = [{ name: "Ana", mobile: "+54 9 11 2345 6789" }];
  await seed(service.store, { companies: [{ key: "own", name: "Example Ltd", members }] });
  const signIn = (phoneNum: string) => signInFrom(service, { callingCode: "54", phoneNum }, `0054${phoneNum}`);
  const first = await signIn("1123456789");
  expect(first).toMatchObject({ nick: "Ana", comId: "1001" });
  expect(await signIn("91123456789")).toMatchObject({ uid: first?.uid });
  const second = addAccount(service.store, { uac: 54, mobile: "91123456789" });
  expect(await signIn("91123456789")).toMatchObject({ uid: second.uid });
  expect(await signIn("1123456789")).toMatchObject({ uid: first?.uid });
});

test("nobody in China gets the code of a German who has not changed +86", async () => {
  const client = await (await startTestService()).connect();
  const german = { callingCode: "86", phoneNum: "015112345678" };
  expect(await client.call(acctra, "getSmsWithParameters", german)).toMatchObject({ code: 1 });
});

test("a new user counts as new until he has confirmed a name, even the proposed one", async () => {
  const service = await startTestService();
  const client = await service.signIn(phone.phoneNum);
  const comeBack = () => client.call(acctra, "autoLoginWithParameters", { signin: client.signin });
  const { isNewUser, nickName: nick } = await comeBack();
  expect(isNewUser).toBe(true);
  await client.ask(UserGroup.vmtgGrpmgrSetNick, { nick: String(nick), images: "" });
  expect(await comeBack()).toMatchObject({ isNewUser: false, nickName: nick });
});

test("a new user is offered the name that his colleagues know, and may keep or shorten it, however long", async () => {
  const service = await startTestService();
  const name = "Maximiliane von Hohenstein";
  const members = [{ name, mobile: phone.phoneNum }];
  await seed(service.store, { companies: [{ key: "own", name: "Example Ltd", members }] });
  const client = await service.signIn(phone.phoneNum);
  expect(await client.call(acctra, "autoLoginWithParameters", { signin: client.signin })).toMatchObject({
    isNewUser: true,
    nickName: name,
  });
  const codes = [];
  for (const nick of [name, "Maximiliane Hohenstein", name])
    codes.push((await client.ask(UserGroup.vmtgGrpmgrSetNick, { nick, images: "" })).rescode);
  expect(codes).toEqual([0, 0, 3640010]);
});

test("a code expires after five wrong tries, or after its time", async () => {
  const service = await startTestService({ times: { code: 1.5, nextCode: 0.1, ping: 0.1 } });
  const client = await service.connect();
  const signIn = async (verificationCode: string | undefined) =>
    (await client.call(acctra, "smsLoginWithParameters", { ...phone, verificationCode: verificationCode ?? "" })).code;
  await client.call(acctra, "getSmsWithParameters", phone);
  const first = service.codeFor(account, 1);
  for (let tried = 0; tried < 5; tried += 1) expect(await signIn(wrong)).toBe(11);
  expect(await signIn(first)).toBe(12);

  await new Promise((resolve) => setTimeout(resolve, 150));
  await client.call(acctra, "getSmsWithParameters", phone);
  const second = service.codeFor(account, 1);
  await new Promise((resolve) => setTimeout(resolve, 1800));
  expect(await signIn(second)).toBe(12);
  expect(service.codeFor(account, 1)).toBeUndefined();
});

test("a code can set the password after it was checked, and a new password ends all sign-ins", async () => {
  const service = await startTestService();
  const old = await service.signIn(phone.phoneNum, "old");
  const client = await service.connect("new");
  const code = async (method: string, args: ValueMap) => (await client.call(acctra, method, args)).code;
  expect(await code("getSmsWithBusiType", { ...phone, phoneNum: "13800000003", useType: 4 })).toBe(4);
  expect(await code("getSmsWithBusiType", { ...phone, useType: 4 })).toBe(0);
  const verifyCode = service.codeFor(account, 4) as string;
  expect(await code("verifySmsCode", { ...phone, useType: 4, verifyCode: wrong })).toBe(54);
  expect(await code("verifySmsCode", { ...phone, useType: 4, verifyCode })).toBe(0);

  const change = { account, verifyCode, password: "secret123" };
  expect(await code("modifyPasswordWithAccount", { ...change, password: "secret" })).toBe(7);
  expect(await code("modifyPasswordWithAccount", change)).toBe(0);
  expect(await old.event("kickOff")).toMatchObject({ code: 101 });
  expect(await old.call(acctra, "autoLoginWithParameters", { signin: old.signin })).toMatchObject({ code: 101 });
  expect(await code("modifyPasswordWithAccount", change)).toBe(54);

  expect(await code("accountLogin", { account, password: "secret124" })).toBe(7);
  expect(await code("accountLogin", { account: phone.phoneNum, password: "secret123" })).toBe(0);
});

test("an e-mail address can register only once", async () => {
  const service = await startTestService();
  const client = await service.connect();
  const email = "First@example.org";
  const register = async () => {
    await client.call(acctra, "getEmailVerifyCode", { email, useType: 3 });
    const verifyCode = service.codeFor(email.toLowerCase(), 3) as string;
    return (await client.call(acctra, "registerAccount", { account: email, password: "secret123", verifyCode })).code;
  };
  expect(await register()).toBe(0);
  expect(await register()).toBe(5);
  expect(await client.call(acctra, "accountLogin", { account: email, password: "secret123" })).toMatchObject({
    code: 0,
  });
});

test("a sign-in on a second device signs the first one out; a reload does not", async () => {
  const service = await startTestService();
  const first = await service.signIn(phone.phoneNum, "first");
  const reloaded = await service.connect("first");
  expect(await reloaded.call(acctra, "autoLoginWithParameters", { signin: first.signin })).toMatchObject({ code: 0 });
  expect(first.events).toEqual([]);

  const second = await service.signIn(phone.phoneNum, "second");
  for (const client of [first, reloaded]) expect(await client.event("kickOff")).toMatchObject({ code: 100 });
  expect(await first.call(acctra, "autoLoginWithParameters", { signin: first.signin })).toMatchObject({ code: 100 });
  // From a guest who was here before, and left while offline.
  await second.call(acctra, "anonymousLogout", { uid: 5 });
  expect(await second.call(acctra, "getOptWithParameters")).toEqual({ opt: expect.any(String) });
  await second.call(acctra, "logoutWithParameters");
  expect(await second.call(acctra, "autoLoginWithParameters", { signin: second.signin })).toMatchObject({ code: 1 });
});

test("a guest is told to renew his token; the old one is valid until the new one is used", async () => {
  const service = await startTestService({ times: { ping: 0.05 } });
  const guest = await service.guest();
  expect(await guest.event("refreshToken")).toEqual({});
  const uid = Number(guest.uid);
  const signIn = async (token: string) => (await guest.call(acctra, "anonymousLogin", { uid, token })).success;
  const renewed = renewToken(service.store, guest.uid, guest.signin, 90_000)?.token as string;
  expect(renewToken(service.store, guest.uid, "forged", 90_000)).toBeUndefined();
  expect([await signIn(guest.signin), await signIn(renewed), await signIn(guest.signin)]).toEqual([true, true, false]);
  await guest.call(acctra, "anonymousLogout", { uid });
  expect(await signIn(renewed)).toBe(false);
});

test("a guest whose device is barred cannot sign in again", async () => {
  const service = await startTestService();
  const guest = await service.guest("bad");
  await seed(service.store, { barred: [{ device: "bad", hours: 2 }] });
  const identity = { uid: Number(guest.uid), token: guest.signin };
  expect(await guest.call(acctra, "anonymousLogin", identity)).toMatchObject({ success: false });
});

test("a sign-out also signs out the profile's other pages, but none in a meeting, and can be sent later", async () => {
  const service = await startTestService();
  const first = await service.signIn(phone.phoneNum);
  const { signin } = first;
  const room = service.meeting(first);
  const [second, inMeeting] = [await service.connect(first.device), await service.connect(first.device)];
  for (const page of [second, inMeeting]) {
    await page.call(acctra, "autoLoginWithParameters", { signin });
    await page.as(first.uid, signin);
  }
  await inMeeting.join(room);
  // The user signed out while offline: the next connection is not signed in yet.
  const next = await service.connect(first.device);
  await next.call(acctra, "logoutWithParameters", { signin });
  expect(await second.event("kickOff")).toMatchObject({ code: 1 });
  expect(await second.call(acctra, "getOptWithParameters")).toEqual({});
  expect(await next.call(acctra, "autoLoginWithParameters", { signin })).toMatchObject({ code: 1 });
  expect(await inMeeting.call("portix_chatto", "fetchMembers", { chatRoomId: Number(room) })).toMatchObject({
    code: 0,
  });
});
