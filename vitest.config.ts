import { defineConfig } from "vitest/config";
import { testFacts } from "./e2e/support/testSettings.ts";

/** Only a failing test waits this long. Slow machines need it. */
const patience = { testTimeout: 300_000, hookTimeout: 120_000, expect: { poll: { timeout: 60_000 } } };

export default defineConfig({
  test: {
    projects: [
      {
        define: { __BUILD_FACTS__: JSON.stringify(testFacts) },
        test: {
          name: "unit",
          include: ["{app,host,protocol,service,scripts}/**/*.test.{ts,tsx}"],
          // Preferences and files also work without a browser, and are empty at the start of each test file.
          setupFiles: ["fake-indexeddb/auto"],
          ...patience,
        },
      },
      {
        test: {
          name: "browser",
          include: ["e2e/**/*.test.ts"],
          globalSetup: "e2e/support/buildPages.ts",
          ...patience,
          // In another time zone, the app would offer the calling code of that country.
          env: { TZ: "UTC" },
          // Each file starts its own browsers, which keep four cores busy. More would only slow each other down.
          maxWorkers: "25%",
          sequence: { groupOrder: 1 },
        },
      },
    ],
  },
});
