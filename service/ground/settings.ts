import { randomBytes, randomInt } from "node:crypto";
import { existsSync, writeFileSync } from "node:fs";
import { isIP } from "node:net";
import type { BuildChoices } from "../../protocol/build.ts";
import { readJson } from "./readJson.ts";
import { defaultInvitationTexts, defaultUpdateTexts, type InvitationTexts, type UpdateTexts } from "./settingsTexts.ts";
import { defaultTimes, type Times } from "./times.ts";
import { withTypes } from "./withTypes.ts";

export interface Settings {
  /** The origins of the app and of the product's other pages. They differ, so pages cannot read the app's storage. */
  appOrigin: string;
  siteOrigin: string;
  /** Behind a proxy: where the proxy reaches the service. The origins are then the public ones. */
  listen?: { host: string; appPort: number; sitePort: number };
  /** PEM files. Without them the service listens on localhost only. */
  certificate?: { key: string; cert: string };
  /** Janus, where it is installed. */
  mediaServer: MediaServerSettings;
  iceServers: { urls: string | string[]; username?: string; credential?: string }[];
  dataFolder: string;
  /** Ten digits. */
  appId: string;
  /** Hides the password in meeting links. */
  linkKey: string;
  /** 16 characters each. The app encrypts feedback with them. */
  feedbackKey: string;
  feedbackVector: string;
  /** For trials: a device signs in as a social account. Refused when other machines can reach the service. */
  socialDev: boolean;
  times: Times;
  /** The most members that a meeting may have, and how many of them may use microphone and camera at once. */
  maxMembers: number;
  maxAudio: number;
  maxVideo: number;
  /** Members are asked to rate a meeting after so many seconds in it. */
  scoreAfter: number;
  /** The folders for uploaded pictures. */
  buckets: string[];
  /** A file with the words that names and chat lines may not hold, one a line. "" for none. */
  forbiddenWords: string;
  invitationTexts: InvitationTexts;
  updateTexts: UpdateTexts;
  build?: BuildChoices;
}

export interface MediaServerSettings {
  /** Without it, sound and pictures go from browser to browser. */
  use: boolean;
  /** The first and the last port. */
  udpPorts: string;
  /** This machine's public IP address, if it is behind a router. */
  publicAddress: string;
}

type Keys = Pick<Settings, "appId" | "linkKey" | "feedbackKey" | "feedbackVector">;

/** The first start writes them into the settings file, so a changed default reaches only new installations. */
export const defaults: Omit<Settings, keyof Keys> = {
  appOrigin: "http://localhost:8080",
  siteOrigin: "http://localhost:8081",
  mediaServer: { use: true, udpPorts: "20000-22000", publicAddress: "" },
  iceServers: [],
  dataFolder: "data",
  socialDev: false,
  times: defaultTimes,
  maxMembers: 100,
  maxAudio: 100,
  maxVideo: 100,
  scoreAfter: 600,
  buckets: ["kestova", "kestovatest"],
  forbiddenWords: "",
  invitationTexts: defaultInvitationTexts,
  updateTexts: defaultUpdateTexts,
};

/** Examples of the settings that have no default value. */
const optional: Required<Pick<Settings, "certificate" | "listen">> & { build: Required<Settings["build"]> } = {
  certificate: { key: "", cert: "" },
  listen: { host: "", appPort: 0, sitePort: 0 },
  build: {
    platform: "",
    country: "",
    supportMailbox: "",
    isTestEnvi: false,
    isLabOpen: false,
    testNumberPrefix: "",
    sentryDSN: "",
    socialAppIds: { wechat: "", qq: "", dingtalk: "" },
  },
};

/** A value for every setting. */
export const exampleSettings = { ...defaults, ...randomKeys(), ...optional };

/** New random keys. Links and feedback of an installation are readable by that installation only. */
export function randomKeys(): Keys {
  const key = () => randomBytes(8).toString("hex");
  return {
    appId: String(randomInt(1_000_000_000, 10_000_000_000)),
    linkKey: key(),
    feedbackKey: key(),
    feedbackVector: key(),
  };
}

/** Writes the settings file with random keys, readable by its owner only, if there is none yet. */
export function writeFirstSettings(file: string): void {
  if (existsSync(file)) return;
  const { times: _, ...shown } = defaults;
  writeFileSync(file, `${JSON.stringify({ ...shown, ...randomKeys() }, null, 2)}\n`, { mode: 0o600, flag: "wx" });
}

export function readSettings(file: string): Settings {
  const stored: Partial<Omit<Settings, "times" | "mediaServer">> & {
    times?: Partial<Times>;
    mediaServer?: Partial<MediaServerSettings>;
  } = readTyped(file);
  const { appId, linkKey, feedbackKey, feedbackVector } = stored;
  if (!appId || !linkKey || !feedbackKey || !feedbackVector) {
    throw new Error(`The settings file ${file} lacks a key. Move it away and start again: a new one is written.`);
  }
  const times = { ...defaultTimes, ...stored.times };
  const mediaServer = { ...defaults.mediaServer, ...stored.mediaServer };
  const settings = { ...defaults, ...stored, appId, linkKey, feedbackKey, feedbackVector, times, mediaServer };
  const { listen } = settings;
  const { udpPorts, publicAddress } = mediaServer;
  const faults = {
    appOrigin: faultOfOrigin(settings.appOrigin, settings),
    siteOrigin:
      faultOfOrigin(settings.siteOrigin, settings) ??
      (isSameOrigin(settings) ? "must differ from appOrigin: its pages must not read what the app stores" : undefined),
    listen:
      !listen || (isPort(listen.appPort) && isPort(listen.sitePort))
        ? undefined
        : 'must be like { "host": "127.0.0.1", "appPort": 8080, "sitePort": 8081 }',
    udpPorts: /^\d{1,5}-\d{1,5}$/.test(udpPorts) ? undefined : 'must be like "20000-22000"',
    publicAddress: publicAddress === "" || isIP(publicAddress) ? undefined : 'must be like "203.0.113.7"',
    iceServers: areIceServers(settings.iceServers) ? undefined : `must be like ${JSON.stringify(exampleIceServers)}`,
  };
  for (const [name, fault] of Object.entries(faults)) {
    if (fault) throw new Error(`In the settings file ${file}, ${name} ${fault}`);
  }
  return settings;
}

function readTyped(file: string) {
  const stored = readJson(file);
  try {
    return withTypes(stored, exampleSettings);
  } catch (error) {
    throw new Error(`In the settings file ${file}, ${(error as Error).message}`);
  }
}

const exampleIceServers = [{ urls: "turn:turn.example:3478?transport=tcp", username: "kestova", credential: "…" }];

/** With one wrong server, browsers refuse every connection. */
function areIceServers(servers: Settings["iceServers"]): boolean {
  const place = String.raw`([^\s/:?@]+|\[[\da-f:]+\])(:\d{1,5})?`;
  const stun = new RegExp(`^stuns?:${place}$`);
  const turn = new RegExp(String.raw`^turns?:${place}(\?transport=(udp|tcp))?$`);
  const isRight = ({ urls, username, credential }: Settings["iceServers"][number]) =>
    [urls].flat().every((url) => stun.test(url) || (turn.test(url) && username && credential)) && urls.length > 0;
  return Array.isArray(servers) && servers.every(isRight);
}

const isPort = (port: number) => port > 0 && port < 65_536;

function isSameOrigin({ appOrigin, siteOrigin }: Settings): boolean {
  // Port 0 takes any free one.
  if (!URL.canParse(appOrigin) || new URL(appOrigin).port === "0") return false;
  return new URL(appOrigin).origin === new URL(siteOrigin).origin;
}

function faultOfOrigin(origin: string, { certificate, listen }: Settings): string | undefined {
  const example = certificate || listen ? "https://meetings.example" : "http://localhost:8080";
  if (!URL.canParse(origin) || !/^https?:\/\/[^/]+\/?$/.test(origin)) return `must be an address like "${example}"`;
  if (certificate && !origin.startsWith("https")) return "must begin with https, since there is a certificate";
  if (!certificate && !listen && origin.startsWith("https")) return "begins with https, which needs a certificate";
  return undefined;
}
