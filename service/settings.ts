import { randomBytes, randomInt } from "node:crypto";
import { existsSync, readFileSync, writeFileSync } from "node:fs";

export interface Settings {
  /** Where the app is served, and where the product's other pages are: two origins, so that pages cannot read what the app stores. */
  appOrigin: string;
  siteOrigin: string;
  /** PEM files. Without them the service listens on localhost only. */
  certificate?: { key: string; cert: string };
  iceServers: { urls: string | string[]; username?: string; credential?: string }[];
  dataFolder: string;
  /** Ten digits. */
  appId: string;
  /** Hides the password in meeting links. */
  linkKey: string;
  /** 16 letters each: with these the app encrypts its feedback. */
  feedbackKey: string;
  feedbackVector: string;
}

const defaults: Omit<Settings, "appId" | "linkKey" | "feedbackKey" | "feedbackVector"> = {
  appOrigin: "http://localhost:8080",
  siteOrigin: "http://localhost:8081",
  iceServers: [],
  dataFolder: "data",
};

/** New random keys. Links and feedback of an installation are readable by that installation only. */
export function randomKeys(): Pick<Settings, "appId" | "linkKey" | "feedbackKey" | "feedbackVector"> {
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
  writeFileSync(file, `${JSON.stringify({ ...defaults, ...randomKeys() }, null, 2)}\n`, { mode: 0o600, flag: "wx" });
}

export function readSettings(file: string): Settings {
  let stored: Partial<Settings>;
  try {
    stored = JSON.parse(readFileSync(file, "utf8"));
  } catch (error) {
    throw new Error(`The settings file ${file} cannot be read: ${error instanceof Error ? error.message : error}`);
  }
  const { appId, linkKey, feedbackKey, feedbackVector } = stored;
  if (!appId || !linkKey || !feedbackKey || !feedbackVector) {
    throw new Error(`The settings file ${file} lacks a key. Move it away and start again: a new one is written.`);
  }
  return { ...defaults, ...stored, appId, linkKey, feedbackKey, feedbackVector };
}
