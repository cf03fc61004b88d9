import type { BuildFacts } from "../../protocol/build.ts";
import { defaults, type Settings } from "../../service/ground/settings.ts";

/** The build facts of the app in the tests. */
export const testFacts: BuildFacts = {
  version: "1.0.0",
  buildNumber: "1",
  appId: "1234567890",
  linkKey: "0123456789abcdef",
  feedbackKey: "fedcba9876543210",
  feedbackVector: "0f1e2d3c4b5a6978",
  socialDev: true,
};

/** Settings with free ports and the keys of the built app. */
export function testSettings(dataFolder: string, hasMediaServer = false): Settings {
  const { appId, linkKey, feedbackKey, feedbackVector, socialDev } = testFacts;
  const origins = { appOrigin: "http://localhost:0", siteOrigin: "http://localhost:0" };
  const mediaServer = { ...defaults.mediaServer, use: hasMediaServer };
  return { ...defaults, ...origins, mediaServer, dataFolder, appId, linkKey, feedbackKey, feedbackVector, socialDev };
}
