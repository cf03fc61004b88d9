import { availableParallelism } from "node:os";
import { defineConfig } from "vitest/config";
import { timeLimits } from "./e2e/support/patience.ts";
import { testFacts } from "./e2e/support/testSettings.ts";

export default defineConfig({
  test: {
    projects: [
      {
        define: { __BUILD_FACTS__: JSON.stringify(testFacts) },
        test: {
          name: "unit",
          // From version 26 on, Node.js has its own, which the tests' clock does not reach.
          alias: { "temporal-polyfill": "temporal-polyfill/implementation" },
          include: ["{app,host,protocol,service,scripts}/**/*.test.{ts,tsx}"],
          // Preferences and files also work without a browser, and are empty at the start of each test file.
          setupFiles: ["fake-indexeddb/auto"],
          ...timeLimits,
        },
      },
      {
        test: {
          name: "browser",
          include: ["e2e/**/*.test.ts"],
          globalSetup: "e2e/support/buildPages.ts",
          ...timeLimits,
          // In another time zone, the app would offer the calling code of that country.
          env: { TZ: "UTC" },
          // Each file starts its own browsers, which keep several cores busy. On slow machines, more files at once
          // take as long, and tests fail for want of time. In a container, Node.js 20 also counts cores that it may not use.
          maxWorkers: Math.min(4, Math.ceil(availableParallelism() / 3)),
          sequence: { groupOrder: 1 },
        },
      },
    ],
  },
});
