import { buildFacts } from "../../../protocol/build";

export const packageFacts = {
  appName: "Kestova",
  packageName: "com.kestova.app",
  version: buildFacts.version,
  buildNumber: buildFacts.buildNumber,
};
