import { defineConfig } from "vitest/config";
import { timeLimits } from "../e2e/support/patience.ts";
import { testFacts } from "../e2e/support/testSettings.ts";

/** Measurements run one after another, so that none disturbs the next. */
export default defineConfig({
  define: { __BUILD_FACTS__: JSON.stringify(testFacts) },
  test: {
    include: ["bench/**/*.bench.ts"],
    globalSetup: "e2e/support/buildPages.ts",
    fileParallelism: false,
    ...timeLimits,
    reporters: [["default", { summary: false }]],
  },
});
