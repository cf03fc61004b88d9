import { defineConfig } from "vitest/config";
import { testFacts } from "./e2e/support/testSettings.ts";

export default defineConfig({
  test: {
    projects: [
      {
        define: { __BUILD_FACTS__: JSON.stringify(testFacts) },
        test: {
          name: "unit",
          include: ["{app,host,protocol,service,scripts}/**/*.test.{ts,tsx}"],
          // Preferences and files work without a browser too, and begin empty in each test file.
          setupFiles: ["fake-indexeddb/auto"],
        },
      },
      {
        test: {
          name: "browser",
          include: ["e2e/**/*.test.ts"],
          globalSetup: "e2e/support/buildPages.ts",
          testTimeout: 30_000,
          hookTimeout: 60_000,
          // Each file drives browsers of its own.
          maxWorkers: 4,
          sequence: { groupOrder: 1 },
        },
      },
    ],
  },
});
