import { afterEach, beforeEach, expect, test, vi } from "vitest";

const done = { success: true, code: 0 };

/** The answers of a phone on which everything works. */
const phone = {
  portix_share: { init: done },
  portix_service: { initServiceWithParameters: 1 },
  portix_acctra: {
    initAcctraWithParameters: {},
    autoLoginWithParameters: { code: 1, error: "nobody" },
    logoutWithParameters: null,
  },
  portix_crash: { init: null },
  portix_chatto: { close: done },
  portixsonari: { createEngine: null, setLogFilePath: 0 },
  portixtallyo: { getDeviceID: "device", reportTimesEvent: null, reportMetrics: null, initTallyo: null },
  portixlogger: { info: null, error: null, debug: null, logFiles: ["/logs/1.log"] },
  kestova_deeplink: { getChannel: "" },
  kv_local_plugin: { init: null },
};

const bringUp = [
  "portix_share.init",
  "portix_service.initServiceWithParameters",
  "portix_acctra.initAcctraWithParameters",
  "portixtallyo.getDeviceID",
  "portixlogger.logFiles",
  "portix_crash.init",
  "portixsonari.createEngine",
  "portixlogger.logFiles",
  "portixsonari.setLogFilePath",
  "/configs/httpQuery",
  "/configs/httpQuery",
];

/** Starts the app again and records its calls and requests in order. */
async function startApp(changed: Record<string, Record<string, unknown>> = {}) {
  vi.resetModules();
  const [{ connectHost }, { recordingHost }, { SDKInitialize }, { LocalStorage }, { permissions }] = await Promise.all([
    import("../platform/channels/channels"),
    import("../platform/channels/recordingHost"),
    import("./SDKInitialize"),
    import("../core/preferences/LocalStorage"),
    import("../platform/device/permissions"),
  ]);
  const asked: string[] = [];
  const host = recordingHost({ ...phone, ...changed });
  const { invoke } = host;
  host.invoke = (channel, method, args) => {
    if (!/^(info|error|debug|report.*)$/.test(method)) asked.push(`${channel}.${method}`);
    return invoke(channel, method, args);
  };
  connectHost(host);
  vi.stubGlobal("navigator", { userAgent: "Mozilla/5.0 (Linux; Android 13; Pixel 7)" });
  vi.stubGlobal("fetch", async (address: string) => {
    asked.push(address);
    return new Response('{"configs":[["{}"]]}');
  });
  return { host, asked, SDKInitialize, LocalStorage, permissions };
}

beforeEach(async () => {
  const { LocalStorage } = await startApp();
  await LocalStorage.setInt("kLastLoginedUidKey", 0);
});

afterEach(() => vi.unstubAllGlobals());

test("the steps run once and in order, even if `initLaunch` is called several times", async () => {
  const { asked, SDKInitialize } = await startApp();
  expect(await Promise.all([1, 2, 3].map(() => SDKInitialize.initLaunch()))).toEqual([true, true, true]);
  await SDKInitialize.settled();
  await expect.poll(() => asked).toEqual(bringUp);
  await SDKInitialize.initLaunch();
  expect(asked).toEqual(bringUp);
});

test("a stored user is signed in before the media engine starts", async () => {
  const { asked, SDKInitialize, LocalStorage } = await startApp();
  await LocalStorage.setInt("kLastLoginedUidKey", 7);
  await SDKInitialize.initLaunch();
  await SDKInitialize.settled();
  const signIn = ["portix_acctra.autoLoginWithParameters", "portix_acctra.logoutWithParameters", "portix_chatto.close"];
  await expect.poll(() => asked).toEqual(bringUp.toSpliced(6, 0, ...signIn));
});

test("nothing starts until the storage permission is granted", async () => {
  const { asked, SDKInitialize, permissions } = await startApp();
  vi.spyOn(permissions, "status").mockResolvedValue("denied");
  const devices = { camera: "denied", microphone: "denied", photos: "denied" } as const;
  const request = vi.spyOn(permissions, "request").mockResolvedValue({ ...devices, storage: "denied" });
  expect(await SDKInitialize.initLaunch()).toBe(false);
  expect(asked).toEqual([]);
  request.mockResolvedValue({ ...devices, storage: "granted" });
  expect(await SDKInitialize.initLaunch()).toBe(true);
  await expect.poll(() => SDKInitialize.didInit).toBe(true);
});

test("a failed step does not stop the others, and only required steps are retried", async () => {
  const engine: { createEngine: unknown; setLogFilePath: number } = {
    ...phone.portixsonari,
    createEngine: new Error(),
  };
  const { asked, SDKInitialize } = await startApp({ portix_crash: { init: new Error() }, portixsonari: engine });
  await SDKInitialize.initLaunch();
  await expect.poll(() => asked.filter((call) => call === "/configs/httpQuery")).toHaveLength(2);
  await new Promise((resolve) => setTimeout(resolve));
  expect(SDKInitialize.didInit).toBe(false);
  asked.length = 0;
  engine.createEngine = null;
  await SDKInitialize.initLaunch();
  await expect.poll(() => SDKInitialize.didInit).toBe(true);
  expect(asked).toEqual(["portixsonari.createEngine", "portixlogger.logFiles", "portixsonari.setLogFilePath"]);
});

test("updates and analytics start before the user's consent, with the install channel", async () => {
  const { host, asked, SDKInitialize } = await startApp();
  await SDKInitialize.initBeforeCheckPermission();
  expect(asked).toEqual([
    "portixtallyo.getDeviceID",
    "kv_local_plugin.init",
    "kestova_deeplink.getChannel",
    "portixtallyo.initTallyo",
  ]);
  expect(host.calls.at(-1)?.args).toMatchObject({ from: "official" });
});
