import { execSync } from "node:child_process";
import facts from "../package.json" with { type: "json" };
import type { BuildFacts } from "../protocol/build.ts";
import { readSettings } from "../service/ground/settings.ts";

export function readBuildFacts(): BuildFacts {
  const settings = readSettings(process.env.KESTOVA_SETTINGS ?? "settings.json");
  const { appId, linkKey, feedbackKey, feedbackVector, socialDev, build } = settings;
  const keys = { appId, linkKey, feedbackKey, feedbackVector };
  return { ...build, version: facts.version, buildNumber: buildNumber(), ...keys, socialDev };
}

/** Counts the commits; an unpacked archive has none. */
function buildNumber(): string {
  try {
    return execSync("git rev-list --count HEAD", { stdio: ["ignore", "pipe", "ignore"] })
      .toString()
      .trim();
  } catch {
    return "0";
  }
}
