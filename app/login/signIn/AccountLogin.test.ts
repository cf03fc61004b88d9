import { expect, test, vi } from "vitest";
import { KVLocaleManager } from "../../core/texts/KVLocaleManager";
import { connectHost } from "../../platform/channels/channels";
import { recordingHost } from "../../platform/channels/recordingHost";
import { SDKInitialize } from "../../session/SDKInitialize";
import { AccountLogin } from "./AccountLogin";
import { SignIn } from "./SignIn";

test.each([
  ["a number that is unknown in China is tried again with the own calling code", "15112345678", 7, ["0086", "0049"]],
  ["a number with a calling code is tried only once", "+4915112345678", 7, ["0086+49"]],
  ["without an answer, nothing is tried again", "15112345678", -1, ["0086"]],
])("%s", async (_, account, code, codes) => {
  vi.spyOn(SDKInitialize, "initLaunch").mockResolvedValue(true);
  KVLocaleManager.localeManager.setLocale("en_US");
  const host = recordingHost({
    portix_acctra: { accountLogin: { success: false, code, message: "" } },
    portixtallyo: { reportTimesEvent: null, reportMetrics: null },
    portixlogger: { info: null, error: null, debug: null },
  });
  connectHost(host);
  const login = new AccountLogin(new SignIn(), () => "49");
  login.change({ account, password: "secret123" });
  await login.signIn();
  const tried = host.calls.flatMap(({ method, args }) => (method === "accountLogin" ? [args] : []));
  expect(tried).toEqual(codes.map((prefix) => ({ account: `${prefix}15112345678`, password: "secret123" })));
});
