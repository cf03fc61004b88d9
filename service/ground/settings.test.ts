import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, onTestFinished, test } from "vitest";
import { defaults, exampleSettings, randomKeys, readSettings, type Settings } from "./settings";
import { unknownSettings } from "./unknownSettings";
import { withTypes } from "./withTypes";

const certificate = { key: "a.key", cert: "a.crt" };
const listen = { host: "localhost", appPort: 8080, sitePort: 8081 };
const login = { username: "ann", credential: "secret" };

test.each<[Partial<Settings>, string | undefined]>([
  [{ appOrigin: "http://localhost:9180" }, undefined],
  [{ appOrigin: "localhost:9180" }, 'appOrigin must be an address like "http://localhost:8080"'],
  [{ siteOrigin: "http://localhost:9180/site" }, "siteOrigin must be an address"],
  [{ siteOrigin: defaults.appOrigin }, "siteOrigin must differ from appOrigin"],
  [{ appOrigin: "https://meetings.example" }, "appOrigin begins with https, which needs a certificate"],
  [{ appOrigin: "https://meetings.example", siteOrigin: "http://localhost:81", listen }, undefined],
  [
    { appOrigin: "https://meetings.example", listen: { host: "localhost", appPort: 8080 } as never },
    "listen must be like",
  ],
  [{ listen: { ...listen, sitePort: 80_800 } }, "listen must be like"],
  [{ listen: { ...listen, appPort: "97x" as never } }, "listen.appPort must be a number"],
  [{ maxMembers: "many" as never }, "maxMembers must be a number"],
  [{ socialDev: "no" as never }, "socialDev must be true or false"],
  [{ iceServers: {} as never }, "iceServers must be a list"],
  [{ certificate: "a.crt" as never }, "certificate must be an object"],
  [{ build: { socialAppIds: { qq: 5 as never } } }, "build.socialAppIds.qq must be a text in quotes"],
  [{ mediaServer: { ...defaults.mediaServer, publicAddress: "meetings.example" } }, "publicAddress must be like"],
  [{ iceServers: [{ urls: ["stun:[::1]:3478", "turn:turn.example:443?transport=tcp"], ...login }] }, undefined],
  [{ iceServers: [{ urls: "turn:turn.example" }] }, "iceServers must be like"],
  [{ iceServers: [{ urls: "turn.example:3478", ...login }] }, "iceServers must be like"],
  [{ iceServers: [{ urls: "turn://turn.example", ...login }] }, "iceServers must be like"],
  [{ iceServers: [{ urls: "turn:turn.example?transport=tls", ...login }] }, "iceServers must be like"],
  [{ iceServers: [{ urls: [] }] }, "iceServers must be like"],
  [{ certificate }, "appOrigin must begin with https"],
])("settings with %j", (changes, fault) => {
  const folder = mkdtempSync(join(tmpdir(), "kestova-settings-"));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const file = join(folder, "settings.json");
  writeFileSync(file, JSON.stringify({ ...randomKeys(), ...changes }));
  if (fault) expect(() => readSettings(file)).toThrow(fault);
  else expect(readSettings(file)).toMatchObject(changes);
});

test("a number may be in quotes, and null stands for a setting that is left out", () => {
  const given = { listen: { ...listen, appPort: "8080" }, maxMembers: null, certificate: null, maxMember: 5 };
  expect(withTypes(given, exampleSettings)).toEqual({ listen, maxMember: 5 });
});

test("names that have no effect are found", () => {
  const mediaServer = { ...defaults.mediaServer, udpPort: "20000-22000" };
  const settings = { ...defaults, ...randomKeys(), listen, certificate, mediaServer, build: { supportMail: "" } };
  expect(unknownSettings({ ...settings, maxMember: 5 } as Settings)).toEqual([
    "mediaServer.udpPort",
    "build.supportMail",
    "maxMember",
  ]);
});
