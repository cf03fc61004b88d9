import { beforeEach, expect, test, vi } from "vitest";
import { connectHost } from "../platform/channels/channels";
import { recordingHost } from "../platform/channels/recordingHost";
import { PortixAcctra, PortixAcctraUserGender, PortixThirdPartyPlatform, UseType } from "./PortixAcctra";

let reply: unknown;
const methods = [
  ...["initAcctraWithParameters", "accountLogin", "autoLoginWithParameters", "getOptWithParameters"],
  ...["registerAccount", "verifyEmailCode"],
];
const host = recordingHost({
  portix_acctra: Object.fromEntries(methods.map((method) => [method, () => reply])),
  portixlogger: { error: null },
});
const sentArgs = () => host.calls.find(({ channel }) => channel === "portix_acctra")?.args;

const user = { uid: 34359738367, isNewUser: false, headerUrl: "/a.png", nickName: "Ada", gender: 2 };
const readUser = { ...user, uid: "34359738367", gender: PortixAcctraUserGender.male };

beforeEach(() => {
  connectHost(host);
  host.calls.length = 0;
});

test("platforms are sent by their numbers", async () => {
  reply = {};
  const platforms = [
    { platform: PortixThirdPartyPlatform.wechat, platformInfo: { appId: "wx" } },
    { platform: PortixThirdPartyPlatform.apple, platformInfo: {} },
  ];
  expect(await PortixAcctra.initAcctra({ appId: "1234567890", platforms })).toEqual({ success: true });
  expect(sentArgs()).toEqual({ appId: "1234567890", platforms: [{ 1: { appId: "wx" } }, { 10: {} }], codeLength: "6" });
});

test.each([
  [
    { ...user, code: 0 },
    { success: true, code: 0, message: "", data: readUser },
  ],
  [
    { ...user, code: 0, gender: 7 },
    { success: true, data: { gender: PortixAcctraUserGender.unknown } },
  ],
  [
    { code: -16, error: "/bind-phone" },
    { success: false, code: -16, message: "/bind-phone" },
  ],
  [
    { ...user, code: 0, error: "Not now" },
    { success: false, message: "Not now" },
  ],
  [{ ...user }, { success: false }],
  [{ code: 0 }, { success: false, code: -1 }],
  ["signed in", { success: false, code: -1, message: "Native platform invalid data type" }],
])("a sign-in answered with %j", async (answered, expected) => {
  reply = answered;
  expect(await PortixAcctra.autoLogin()).toMatchObject(expected);
});

test("an account may be a name or a phone number with its country", async () => {
  reply = { success: true, data: user };
  const { data } = await PortixAcctra.accountLogin({ account: "ada@example.org", password: "secret" });
  expect(data).toEqual(readUser);
  expect(sentArgs()).toEqual({ account: "ada@example.org", password: "secret" });
  host.calls.length = 0;
  const account = { callCode: "86", phoneNum: "13800000001" };
  await PortixAcctra.registerAccount({ account, password: "secret", verifyCode: "1" });
  expect(sentArgs()).toEqual({ account: "008613800000001", password: "secret", verifyCode: "1" });
});

test("a code is checked together with its purpose", async () => {
  reply = { success: false, code: 12, message: "Wrong code" };
  const code = { email: "ada@example.org", verifyCode: "1", useType: UseType.findPassword };
  expect(await PortixAcctra.verifyEmailCode(code)).toEqual({ success: false, code: 12, message: "Wrong code" });
  expect(sentArgs()).toEqual({ ...code, useType: 4 });
});

test("only the last callback hears that the service signed the user out", async () => {
  reply = {};
  await PortixAcctra.initAcctra({ appId: "1234567890", platforms: [] });
  const [first, last, refresh] = [vi.fn(), vi.fn(), vi.fn()];
  PortixAcctra.addOnKickOffListener(first);
  PortixAcctra.addOnKickOffListener(last);
  PortixAcctra.addAnonymousLoginTokenListener(refresh);
  const why = { code: 1003, description: "Signed in elsewhere" };
  host.emit("portix_acctra.event", { broadcastName: "kickOff", broadcastData: why });
  host.emit("portix_acctra.event", { broadcastName: "refreshToken", broadcastData: {} });
  await host.settle();
  expect(first).not.toHaveBeenCalled();
  expect(last).toHaveBeenCalledExactlyOnceWith(why);
  expect(refresh).toHaveBeenCalledOnce();
});
