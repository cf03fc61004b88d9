import { beforeEach, expect, test, vi } from "vitest";
import type { Value } from "../../../protocol/values";
import { KVToast } from "../../core/KVToast";
import { KVLocaleManager } from "../../core/texts/KVLocaleManager";
import { connectHost } from "../../platform/channels/channels";
import { type RecordingHost, recordingHost } from "../../platform/channels/recordingHost";
import { SDKInitialize } from "../../session/SDKInitialize";
import { PhoneLogin } from "./PhoneLogin";
import { SignIn } from "./SignIn";

let host: RecordingHost;
let signIn: SignIn;
let login: PhoneLogin;

function answering(acctra: Record<string, unknown>): void {
  host = recordingHost({
    portix_acctra: acctra,
    kv_local_plugin: { getCountryCode: "SG", isValidPhoneNumber: 1 },
    portixtallyo: { reportTimesEvent: null, reportMetrics: null },
    portixlogger: { info: null, error: null, debug: null },
  });
  connectHost(host);
}

const asked = (method: string): Value[] => host.calls.filter((call) => call.method === method).map((call) => call.args);

beforeEach(async () => {
  vi.spyOn(SDKInitialize, "initLaunch").mockResolvedValue(true);
  KVLocaleManager.localeManager.setLocale("en_US");
  KVToast.loadingDismiss();
  answering({ getSmsWithParameters: { code: 0 } });
  signIn = new SignIn();
  login = new PhoneLogin(signIn);
  await expect.poll(() => login.country.countryCode).toBe("SG");
  login.change({ phone: "81234567", code: "123456" });
});

test("a code is sent to the number in the chosen country", async () => {
  await login.getCode();
  login.countdown.stop();
  login.change({ country: { countryCode: "DE", phoneCode: "+49" } });
  answering({ smsLoginWithParameters: { code: 11, error: "Wrong code" } });
  await login.signIn();
  expect(asked("isValidPhoneNumber")).toEqual([{ phoneNumber: "81234567", countryCode: "DE" }]);
  expect(asked("smsLoginWithParameters")).toEqual([
    { callingCode: "49", phoneNum: "81234567", verificationCode: "123456" },
  ]);
});

test.each([
  ["de", "America/New_York", "+49"],
  // Browsers in all countries report this language, so the time zone decides.
  ["en-US", "Europe/Berlin", "+49"],
  ["en-US", "Asia/Shanghai", "+86"],
  ["en-US", "UTC", "+86"],
])("without a chosen country, a browser in %s in the zone %s offers %s", async (language, zone, phoneCode) => {
  vi.stubEnv("TZ", zone);
  host = recordingHost({ kv_local_plugin: { getCountryCode: "" } });
  connectHost(host);
  vi.stubGlobal("navigator", { language });
  const first = new PhoneLogin(signIn);
  await expect.poll(() => first.country.phoneCode).toBe(phoneCode);
  vi.unstubAllEnvs();
});

test("a double tap sends only one code or one sign-in", async () => {
  const twice = (act: () => Promise<unknown>) => Promise.all([act(), act()]);
  await twice(() => login.getCode());
  await login.getCode();
  expect(asked("getSmsWithParameters")).toHaveLength(1);
  login.dispose();
  answering({ smsLoginWithParameters: { code: 11, error: "Wrong code" } });
  await twice(() => login.signIn());
  expect(asked("smsLoginWithParameters")).toHaveLength(1);
});

test.each([
  ["an expired code", { code: 12, error: "expired" }, "Code expired"],
  ["a barred account", { code: -14, error: "barred" }, /contact WeChat/],
  ["a success without a user", { code: 0 }, "Log in failed"],
  ["no answer", new Error("lost"), "Log in failed"],
])("after %s the user can try again, and his input is kept", async (_, answer, toast) => {
  answering({ smsLoginWithParameters: answer });
  const running = login.signIn();
  expect(signIn.isBusy).toBe(true);
  expect(await running).toBeUndefined();
  expect(signIn.isBusy).toBe(false);
  expect(login).toMatchObject({ phone: "81234567", code: "123456" });
  expect(KVToast.current?.text).toEqual(typeof toast === "string" ? toast : expect.stringMatching(toast));
});

test("a user cannot sign in without accepting the terms", async () => {
  signIn.agree(false);
  await login.signIn();
  expect(KVToast.current?.text).toBe("Agree to Privacy policy is mandatory");
  expect(asked("smsLoginWithParameters")).toEqual([]);
});

test("the next code can be requested after a minute, even if the phone has slept meanwhile", async () => {
  vi.useFakeTimers();
  try {
    login.countdown.start();
    vi.advanceTimersByTime(1000);
    expect([login.countdown.left, login.mayAsk]).toEqual([59, false]);
    vi.setSystemTime(Date.now() + 3_600_000);
    vi.advanceTimersByTime(1000);
    expect([login.countdown.left, login.mayAsk]).toEqual([0, true]);
  } finally {
    vi.useRealTimers();
  }
});
